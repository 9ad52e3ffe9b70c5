import { answerWithin } from 'core/utils/plugin/answerWithin';
import { optionalService } from 'core/utils/service';
import { KeyStore } from 'core/utils/storage/KeyStore';
import { LOG } from 'core/utils/tokens/LOG';

// Web views bring the local storage to the disk seconds after a write: a phone that dies before has lost it. Of what
// nobody else has there is therefore a copy that is on the disk at once.

/**
 * Scans and photos not yet sent, what must not be sent again, the time clock's mode, what the users have counted, written
 * or chosen, and what they must still be told.
 */
const OF_USERS =
  'camera_options|comments|counter|given_up|incident|job_form|language|sent_rows|sound|theme|unknown_tags';
const COPIED = new RegExp(`^qlm_(scans|queued_files|session_loader|timeclock|user_.+_(${OF_USERS}))$`);
/** Nobody may be kept from the app by a phone that does not give the copies back. */
const LONGEST_RESTORE_MS = 3000;
/** A phone that mends its databases after a sudden end may take longer. */
const LONGEST_LATE_RESTORE_MS = 60_000;

interface RecordCopy {
  key: string;
  /** Missing when the record was removed. */
  text?: string;
}

const copies = new KeyStore<RecordCopy>('qlm_records', 'copies');
const writtenSinceStart = new Set<string>();
const failures: unknown[] = [];
let restoring: Promise<void> = Promise.resolve();

/** A full storage loses all others. */
export function isCopied(key: string): boolean {
  return COPIED.test(key);
}

/** For every change of a record, also one that a full storage has refused; nobody waits for the copy. */
export function copyRecord(key: string, text?: string): void {
  if (!isCopied(key)) return;
  writtenSinceStart.add(key);
  copies.save(key, { key, text }).catch(async (error: unknown) => {
    optionalService(LOG)?.warn(`No copy of record ${key}`, error);
    // An older copy would replace the newer record at the next start.
    await copies.remove(key).catch(() => undefined);
  });
}

export async function forgetCopies(): Promise<void> {
  try {
    await copies.clear();
  } catch (error) {
    optionalService(LOG)?.warn('Copies of records not removed', error);
  }
}

/**
 * Gives the local storage back what it had not brought to the disk before the last start ended, and what was damaged. The
 * start of the app waits for it, so that nobody reads or writes a record before.
 */
export async function restoreRecords(): Promise<void> {
  restoring = putAllBack().catch((error: unknown) => void failures.push(error));
  await answerWithin(LONGEST_RESTORE_MS, (ok) => void restoring.then(ok)).catch((error) => failures.push(error));
}

/** For decisions that an old record must not make. Fails when the copies never come. */
export function recordsAreBack(): Promise<void> {
  return answerWithin(LONGEST_LATE_RESTORE_MS, (ok) => void restoring.then(ok));
}

async function putAllBack(): Promise<void> {
  const lost = (await copies.loadAll()).filter(({ key }) => !writtenSinceStart.has(key));
  const refused = lost.filter((copy) => !putBack(copy));
  if (!refused.length) return;
  // During an alarm nothing makes room in a full storage. Now everything goes that the app can do without.
  for (const key of Object.keys(localStorage)) if (!isCopied(key)) localStorage.removeItem(key);
  for (const copy of refused) putBack(copy);
}

function putBack({ key, text }: RecordCopy): boolean {
  try {
    if (text === undefined) localStorage.removeItem(key);
    else if (localStorage.getItem(key) !== text) localStorage.setItem(key, text);
    return true;
  } catch (error) {
    failures.push(error); // a full storage may still have room for the next one
    return false;
  }
}

/** Start-up step: before, there is no log. */
export function logUnrestoredRecords(): void {
  for (const error of failures) optionalService(LOG)?.warn('Record not compared with its copy', error);
}
