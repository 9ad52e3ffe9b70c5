import { setDatabasesFull } from 'phone/facilities/sqlite';
import { isIOS } from 'phone/bridge/platform';
import { provide } from 'phone/bridge/exec';
import { pathOf } from 'phone/files/addresses';
import { scratchFolder } from 'phone/files/folders';
import { store } from 'phone/files/store';

const KILOBYTE = 1024;

/** Free space, which can be used up: then neither files nor databases take anything more. */
export function storage() {
  let freeKilobytes = 12_345_678;
  provide('File', 'getFreeDiskSpace', () => {
    const free = store.isFull ? 0 : freeKilobytes;
    return isIOS ? String(free * KILOBYTE) : free;
  });

  async function setFull(isFull: boolean): Promise<void> {
    store.isFull = isFull;
    await setDatabasesFull(isFull);
  }
  return {
    get freeKilobytes() {
      return store.isFull ? 0 : freeKilobytes;
    },
    set freeKilobytes(value: number) {
      freeKilobytes = value;
    },
    get isFull() {
      return store.isFull;
    },
    fill: () => setFull(true),
    free: () => setFull(false),
    /** Phones do it by themselves when they need room. */
    clean: async () => {
      for (const { path } of await store.list(pathOf(scratchFolder))) await store.remove(path, { withContent: true });
    },
  };
}
