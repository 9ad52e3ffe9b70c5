import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isIOS } from 'phone/bridge/platform';
import { pageAddressOf, pathOf } from 'phone/files/addresses';
import { DirectoryEntry } from 'phone/files/DirectoryEntry';
import { type Entry, type EntryMaker, readFile } from 'phone/files/Entry';
import { asFileError } from 'phone/files/FileError';
import { FileEntry } from 'phone/files/FileEntry';
import { databaseFolder, folders } from 'phone/files/folders';
import { store } from 'phone/files/store';

const entries: EntryMaker = {
  file: (path) => new FileEntry(path, entries),
  directory: (path) => new DirectoryEntry(path, entries),
};

/** The entry of an address; rejects with the file system's code. */
export async function entryAt(address: string): Promise<Entry> {
  try {
    const path = pathOf(address);
    const page = pageAddressOf(path);
    if (page?.endsWith('/')) return entries.directory(path);
    if (page) {
      await readFile(path);
      return entries.file(path);
    }
    return (await store.find(path)).isDirectory ? entries.directory(path) : entries.file(path);
  } catch (error) {
    throw asFileError(error);
  }
}

/** Files and folders that outlive the page, and the addresses of the standard folders. */
export function files() {
  place('cordova.file', folders);
  place('resolveLocalFileSystemURL', (address: string, ok: Callback<Entry>, err: Callback) =>
    answer('resolveLocalFileSystemURL', ok, err, () => entryAt(address)),
  );
}

/** The folders that a phone has from the first day. */
export async function createStandardFolders(): Promise<void> {
  const addresses = Object.values(folders).filter((address) => address !== null);
  // Android makes the folder with the first database, the iPhone has it from the installation on.
  if (isIOS) addresses.push(databaseFolder);
  const own = addresses.filter((address) => address !== folders.applicationDirectory);
  await Promise.all(own.map((address) => store.createFolders(pathOf(address))));
}
