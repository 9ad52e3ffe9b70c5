import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { QueryFilterOp } from 'core/utils/storage/database/adapter/QueryFilterOp';
import type { PageReader } from 'core/utils/storage/database/adapter/SQLite';
import type { StoredRecord } from 'core/utils/storage/database/adapter/StoreTable';

/**
 * Reads records in the order of their dates, one page in memory at a time. Records may come and go meanwhile, so the
 * next page is found by date, not by number: it begins at the last date, without the records of that date already read.
 * Records without a date come first; behind dated ones, in descending order, they are not reached.
 */
export async function iteratePages(
  read: (filter: QueryFilter) => Promise<StoredRecord[]>,
  reader: PageReader,
  { where, orderBy, limit }: QueryFilter,
): Promise<void> {
  const onwards = orderBy?.['date'] ? QueryFilterOp.LTE : QueryFilterOp.GTE;
  let filter = new QueryFilter({ where, orderBy, limit });
  let lastDate: string | null | undefined;
  let readOfLastDate: string[] = [];

  for (;;) {
    const page = await read(filter);
    if (!page.length) return;
    // The reader may change the records.
    const dates = page.map(({ $s, timestamp }) => ({ hash: $s.h, date: timestamp }));
    if ((await reader(limit === 1 ? page[0] : page)) === false) return;

    const { date } = dates.at(-1)!;
    const hashes = dates.filter((record) => record.date === date).map(({ hash }) => hash);
    readOfLastDate = date === lastDate ? [...readOfLastDate, ...hashes] : hashes;
    lastDate = date;
    filter = new QueryFilter({
      where: { ...where, date: { [onwards]: date ?? undefined }, hash: { [QueryFilterOp.NOT_IN]: readOfLastDate } },
      orderBy,
      limit,
    });
  }
}
