/*
 * Gives the app a folder whose children it can look up, create, list and remove. Both lookups run
 * through get(), which differs only in the kind it expects, and the store does the work on disk.
 * Results become entries again through the maker, and failures reach the app as codes through the
 * inherited answer().
 */
import type { Callback } from 'phone/bridge/calls';
import { Entry } from 'phone/files/Entry';
import { FileError, FileErrorCode } from 'phone/files/FileError';
import { tidyPath } from 'phone/files/FileStore';
import { store } from 'phone/files/store';

interface Flags {
  create?: boolean;
  exclusive?: boolean;
}

interface Reader {
  readEntries(ok: Callback<Entry[]>, err?: Callback): void;
}

export class DirectoryEntry extends Entry {
  readonly isFile = false;
  readonly isDirectory = true;

  getFile(name: string, flags: Flags | null, ok?: Callback<Entry>, err?: Callback): void {
    this.answer('getFile', ok, err, () => this.get(name, { ...flags, isDirectory: false }));
  }

  getDirectory(name: string, flags: Flags | null, ok?: Callback<Entry>, err?: Callback): void {
    this.answer('getDirectory', ok, err, () => this.get(name, { ...flags, isDirectory: true }));
  }

  /** Its first answer is the whole content, the next an empty list: the sign that there is no more. */
  createReader(): Reader {
    // Belongs to one reader, so a new reader lists the folder afresh.
    let isRead = false;
    return {
      readEntries: (ok, err) =>
        this.answer('readEntries', ok, err, async () => {
          const entries = isRead ? [] : await store.list(this.path);
          // Set only after the list has arrived, so a read that failed can be repeated.
          isRead = true;
          return entries.map(({ path, isDirectory }) =>
            isDirectory ? this.make.directory(path) : this.make.file(path),
          );
        }),
    };
  }

  removeRecursively(ok?: Callback<void>, err?: Callback): void {
    this.answer('removeRecursively', ok, err, () => store.remove(this.path, { withContent: true }));
  }

  private async get(name: string, flags: Flags & { isDirectory: boolean }): Promise<Entry> {
    // A leading slash counts from the root, not from this folder. In /a/b the name "../c" gives
    // /a/c, and "/c" gives /c.
    const path = name.startsWith('/') ? tidyPath(name) : tidyPath(`${this.path}/${name}`);
    const isThere = await store.exists(path);
    // Exclusive matters only together with create; otherwise an entry that exists is handed out
    // unchanged.
    if (isThere && flags.create && flags.exclusive) throw new FileError(FileErrorCode.PATH_EXISTS);
    // Missing parents are not created: the store then rejects with NOT_FOUND.
    if (!isThere && flags.create) await (flags.isDirectory ? store.createFolder(path) : store.createFile(path));
    // Looks again after a possible creation. Without create, a missing entry fails here with
    // NOT_FOUND, and one of the other kind fails in the next check.
    const { isDirectory } = await store.find(path);
    if (isDirectory !== flags.isDirectory) throw new FileError(FileErrorCode.TYPE_MISMATCH);
    return isDirectory ? this.make.directory(path) : this.make.file(path);
  }
}
