const DATABASE = 'qlm_databases';
const IMAGES = 'images';

/**
 * Byte images by name, in the web view's IndexedDB: a day's log alone is more than the local storage holds.
 * Every operation opens the store anew, so that it can always be deleted from outside.
 */
export const imageStore = {
  load: (name: string): Promise<Uint8Array | undefined> =>
    run('readonly', (images) => images.get(name) as IDBRequest<Uint8Array | undefined>),
  save: (name: string, bytes: Uint8Array): Promise<unknown> => run('readwrite', (images) => images.put(bytes, name)),
  clear: (): Promise<unknown> => run('readwrite', (images) => images.clear()),
};

async function run<T>(mode: IDBTransactionMode, work: (images: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const opening = indexedDB.open(DATABASE);
  opening.onupgradeneeded = () => opening.result.createObjectStore(IMAGES);
  const database = await answerOf(opening);
  try {
    const transaction = database.transaction(IMAGES, mode);
    const request = work(transaction.objectStore(IMAGES));
    await new Promise((resolve, reject) => {
      transaction.oncomplete = resolve;
      transaction.onabort = () => reject(transaction.error);
    });
    return request.result;
  } finally {
    database.close();
  }
}

function answerOf<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
