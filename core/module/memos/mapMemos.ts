/*
 * Turns a page as the server sends it into the models of the app. The memos carry ids of people
 * and groups, whose names stand once in the entities of the page, so these are passed along and
 * looked up for each memo. Fields that are missing or null get a default here, and later code need
 * not know the server's format.
 */
import { File } from 'core/module/file/File';
import { Memo } from 'core/module/memos/Memo';
import type { MemoListRecord, MemoRecord } from 'core/module/memos/MemoRecord';
import { MemoRepository } from 'core/module/memos/MemoRepository';
import * as _ from 'core/utils/_';
import { translate } from 'core/utils/translation/translate';

type Entities = MemoListRecord['entities'];

export function mapMemos(page: MemoListRecord | null): MemoRepository {
  // A missing page or list gives no memos, and null entries are left out.
  const memos = _.removeNil(page?.memos).map((record) => mapMemo(record, page?.entities));
  return new MemoRepository({ amount: page?.amount ?? 0, memos });
}

function mapMemo(record: MemoRecord, entities: Entities): Memo {
  const { id, title, message, relevant, meta, activity, files } = record;
  // Comments are allowed unless the server says false, so a missing field allows them. Of several
  // entries of type comment the last one counts; without one the number is 0.
  return new Memo({
    id,
    versionId: record.version_id,
    title,
    message,
    author: authorOf(record, entities),
    requiresConfirmation: !!record.requires_confirmation,
    parents: parentsOf(record, entities),
    relevant: { from: _.dateString(relevant?.from), to: _.dateString(relevant?.to) },
    activity: {
      published: _.dateTimeString(meta?.publishDate),
      opened: meta?.user?.opened ?? undefined,
      confirmed: meta?.user?.confirmed ?? undefined,
    },
    commentsAllowed: record.comments_allowed !== false,
    arrivedComments: activity?.filter(({ type }) => type === 'comment').at(-1)?.amount ?? 0,
    files: files?.map((file) => new File(file)),
  });
}

function authorOf({ author }: MemoRecord, entities: Entities): string | undefined {
  // Without an author the memo has none, while an id that is not among the users is shown as text:
  // 404 becomes "404".
  if (!_.isDefined(author)) return undefined;
  return _.formatUserName(entities?.users?.[author], { shortFirstName: true }) ?? String(author);
}

function parentsOf({ references }: MemoRecord, entities: Entities): string[] {
  const groups = entities?.groups ?? {};
  // Ids without a group in the entities are dropped.
  return _.removeNil(references?.groups?.map((id) => groups[id])).map(
    ({ type, name = '', parent_group_id: parent }) => {
      if (type === 'client') return translate('TO_ALL');
      if (type === 'customer' || !_.isDefined(parent)) return name;
      // Site "Lager" below "Hasselbach" gives "Hasselbach - Lager". If the parent is not in the
      // entities, the name stands alone, without a dash.
      return [groups[parent]?.name, name].filter(Boolean).join(' - ');
    },
  );
}
