import { optionalService } from 'core/utils/service';
import type { IStorage } from 'core/utils/storage/IStorage';
import { CircularJSON } from 'core/utils/storage/database/adapter/CircularJSON';
import { removeAt, setAt, valueAt } from 'core/utils/storage/paths';
import { copyRecord } from 'core/utils/storage/recordCopies';
import { FULL_STORAGE } from 'core/utils/tokens/FULL_STORAGE';
import { LOG } from 'core/utils/tokens/LOG';

const PREFIX = 'qlm_';

/**
 * A record in the web view's local storage. Its name may have dots: the first part is the key, the rest a path inside
 * the record. Nothing is cached. The disk has a change only seconds later, and at once when `recordCopies.ts` names the
 * record.
 */
export abstract class LocalStorage<T = unknown> implements IStorage {
  /** The name of the record right now; without one every operation fails. */
  protected abstract recordName(): string | undefined;

  get<V = T>(path?: string): V | undefined {
    const place = this.place(path);
    const record = read(place.key);
    return (place.path ? valueAt(record, place.path) : record) as V | undefined;
  }

  set(value: unknown, path?: string): void {
    const place = this.place(path);
    if (!place.path) return write(place.key, value);
    const record = read(place.key);
    const owner = typeof record === 'object' && record !== null ? record : {};
    setAt(owner, place.path, value);
    write(place.key, owner);
  }

  unset(path?: string): void {
    const place = this.place(path);
    if (!place.path) return remove(place.key);
    const record = read(place.key);
    if (record === undefined) return;
    removeAt(record, place.path);
    write(place.key, record);
  }

  private place(path?: string): { key: string; path: string } {
    const name = this.recordName();
    if (!name) throw new Error('No namespace given!');
    const [key, ...steps] = `${name}${path ? `.${path}` : ''}`.split('.');
    return { key: PREFIX + key, path: steps.join('.') };
  }
}

/** A damaged record is none: nobody may be kept from his work by it. If it has a copy, `recordCopies.ts` has mended it. */
function read(key: string): unknown {
  const text = localStorage.getItem(key);
  if (text === null) return undefined;
  try {
    return CircularJSON.parse(text);
  } catch (error) {
    localStorage.removeItem(key);
    optionalService(LOG)?.warn(`Record ${key} was damaged`, error);
    return undefined;
  }
}

function write(key: string, value: unknown): void {
  if (value === null || value === undefined) return remove(key);
  const text = CircularJSON.stringify(value);
  copyRecord(key, text);
  try {
    localStorage.setItem(key, text);
  } catch (error) {
    optionalService(LOG)?.error('LocalStorage failed', error);
    if (isFull(error)) optionalService(FULL_STORAGE)?.makeRoom(key, text);
  }
}

function remove(key: string): void {
  localStorage.removeItem(key);
  copyRecord(key);
}

function isFull(error: unknown): boolean {
  return (
    error instanceof Error && (error.name === 'QuotaExceededError' || error.message.includes('exceeded the quota'))
  );
}
