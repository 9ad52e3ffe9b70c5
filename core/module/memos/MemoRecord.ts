import type { FileRecord } from 'core/module/file/FileRecord';
import type { PersonName } from 'core/utils/helpers/texts';

/** A memo as the server sends it. Whom it names stands in the `entities` of the list. */
export interface MemoRecord {
  id: number;
  version_id: number;
  title: string;
  /** HTML. */
  message: string;
  author?: number | null;
  requires_confirmation?: boolean;
  /** Missing when they are. */
  comments_allowed?: boolean;
  /** What has happened since the user last opened it. */
  activity?: { type: string; amount: number }[] | null;
  references?: { groups?: number[] | null } | null;
  relevant?: { from?: string | null; to?: string | null } | null;
  meta?: { publishDate?: string; user?: { opened?: string | null; confirmed?: string | null } | null } | null;
  files?: FileRecord[] | null;
}

interface GroupRecord {
  id: number;
  /** The whole company, a customer, or else a site, whose parent is its customer. */
  type: string;
  name?: string;
  parent_group_id?: number | null;
}

/** One page of memos. */
export interface MemoListRecord {
  /** On all pages. */
  amount?: number | null;
  memos?: (MemoRecord | null)[] | null;
  entities?: { users?: Record<string, PersonName>; groups?: Record<string, GroupRecord> } | null;
}
