/*
 * Holds what entries of both kinds do: tell their address, find their parent, and be copied, moved
 * or removed. Each operation passes through answer(), which turns failures into file system codes
 * before the app's callbacks see them. Reading goes through readFile(), which fetches package
 * files from the page's server and takes others from the store; changes go to the store alone. A
 * move is a copy followed by a removal, not a single step.
 */
import { answer, type Callback } from 'phone/bridge/calls';
import { addressOf, pageAddressOf } from 'phone/files/addresses';
import { FileError, FileErrorCode, asFileError } from 'phone/files/FileError';
import { nameOf, parentOf, tidyPath } from 'phone/files/FileStore';
import { store } from 'phone/files/store';

interface Metadata {
  size: number;
  modificationTime: Date;
}

/**
 * Handed in from outside, so that this base class can make files and folders without importing its
 * own subclasses, which import it.
 */
export interface EntryMaker {
  file(path: string): Entry;
  directory(path: string): Entry;
}

/** What files and folders have in common, as the app gets them. */
export abstract class Entry {
  abstract readonly isFile: boolean;
  abstract readonly isDirectory: boolean;
  readonly name: string;
  readonly fullPath: string;

  constructor(
    protected readonly path: string,
    protected readonly make: EntryMaker,
  ) {
    this.name = nameOf(path);
    this.fullPath = path;
  }

  get nativeURL(): string {
    return addressOf(this.path, this.isDirectory);
  }

  toURL(): string {
    return this.nativeURL;
  }

  getParent(ok?: Callback<Entry>, err?: Callback): void {
    // The root is its own parent, since parentOf('/') is '/'.
    this.answer('getParent', ok, err, () => this.make.directory(parentOf(this.path)));
  }

  getMetadata(ok: Callback<Metadata>, err?: Callback): void {
    this.answer('getMetadata', ok, err, async () => {
      // Folders have no size or date in the store, so they report 0 and the start of 1970.
      if (this.isDirectory) return { size: 0, modificationTime: new Date(0) };
      const { size, lastModified } = await readFile(this.path);
      return { size, modificationTime: new Date(lastModified) };
    });
  }

  remove(ok?: Callback<void>, err?: Callback): void {
    // Without its content, a folder that still holds something is refused with
    // INVALID_MODIFICATION.
    this.answer('remove', ok, err, () => store.remove(this.path, { withContent: false }));
  }

  copyTo(parent: Entry, newName?: string | null, ok?: Callback<Entry>, err?: Callback): void {
    this.answer('copyTo', ok, err, () => this.copy(parent, newName ?? this.name));
  }

  moveTo(parent: Entry, newName?: string | null, ok?: Callback<Entry>, err?: Callback): void {
    this.answer('moveTo', ok, err, async () => {
      const copy = await this.copy(parent, newName ?? this.name);
      // The source goes only after the whole copy has succeeded; a copy that fails halfway leaves
      // it untouched, though parts of the target may remain.
      await store.remove(this.path, { withContent: true });
      return copy;
    });
  }

  private async copy(parent: Entry, name: string): Promise<Entry> {
    const target = tidyPath(`${parent.path}/${name}`);
    // A folder copied into itself would go on listing its own copy. The added slashes compare
    // whole names: /a into /a/b is refused, /a to /ab is not.
    if (target === this.path || `${target}/`.startsWith(`${this.path}/`)) {
      throw new FileError(FileErrorCode.INVALID_MODIFICATION);
    }
    await copyAll(this.path, this.isDirectory, target);
    return this.isDirectory ? this.make.directory(target) : this.make.file(target);
  }

  /** Errors reach the app as the file system's codes. */
  protected answer<T>(member: string, ok: Callback<T>, err: Callback, work: () => T | Promise<T>): void {
    answer(`file.${member}`, ok, err, async () => {
      try {
        // The await is needed here: a promise returned as it is would reject outside this try and
        // keep its original error.
        return await work();
      } catch (error) {
        throw asFileError(error);
      }
    });
  }
}

/** A file of the phone or of the app's package. */
export async function readFile(path: string): Promise<File> {
  const page = pageAddressOf(path);
  if (!page) return store.read(path);
  const response = await fetch(page);
  // A folder is no file, though the server shows a page for it.
  if (!response.ok || page.endsWith('/')) throw new FileError(FileErrorCode.NOT_FOUND);
  const content = await response.blob();
  return new File([content], nameOf(path), { type: content.type });
}

async function copyAll(from: string, isDirectory: boolean, to: string): Promise<void> {
  if (!isDirectory) {
    // Read before the target is touched, so a missing source creates no empty file.
    const content = await readFile(from);
    await store.createFile(to);
    // createFile leaves an existing file as it is. Without the cut, 3 bytes written over 10 would
    // keep the last 7 old ones.
    await store.truncate(to, 0);
    await store.write(to, content);
    return;
  }
  // An existing target folder is kept and merged: files of the same name are overwritten, others
  // stay.
  await store.createFolder(to);
  for (const entry of await store.list(from)) {
    await copyAll(entry.path, entry.isDirectory, `${to}/${nameOf(entry.path)}`);
  }
}
