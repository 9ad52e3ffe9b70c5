import { instanceOf } from 'core/utils/helpers/models';

const IDS = new Set(['identifier', 'tagId', 'classifier']);

/** Whether this member of a record is the id of somebody's identity card, which is as good as his password. */
export function isCardId(member: string, record: object): boolean {
  if (!IDS.has(member)) return false;
  const { authCard, accessCard }: { authCard?: { user?: unknown } | null; accessCard?: unknown } = record;
  return !!authCard?.user || !!accessCard || instanceOf(record, 'AccessCard');
}
