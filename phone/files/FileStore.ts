/// <reference lib="dom.asynciterable" />
import { FileError, FileErrorCode, asFileError } from 'phone/files/FileError';

const ROOT = 'phone/files';

interface StoredEntry {
  path: string;
  isDirectory: boolean;
}

/** The last name of a path; nothing for the root. */
export function nameOf(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1);
}

export function parentOf(path: string): string {
  return path.slice(0, path.lastIndexOf('/')) || '/';
}

/** `/a//b/../c/` is `/a/c`. */
export function tidyPath(path: string): string {
  const names: string[] = [];
  for (const name of path.split('/')) {
    if (name === '..') names.pop();
    else if (name && name !== '.') names.push(name);
  }
  return `/${names.join('/')}`;
}

/** The phone's files, kept in the browser's private file system: what was written is there after a killed browser. */
export class FileStore {
  isFull = false;
  private readonly removalListeners: ((path: string) => unknown)[] = [];

  /** Calls back before a file or folder is removed. */
  onRemove(listener: (path: string) => unknown): void {
    this.removalListeners.push(listener);
  }

  async find(path: string): Promise<StoredEntry> {
    if (path === '/') return { path, isDirectory: true };
    const parent = await this.folder(parentOf(path));
    const isDirectory = await parent.getDirectoryHandle(nameOf(path)).then(
      () => true,
      () => false,
    );
    if (!isDirectory) await parent.getFileHandle(nameOf(path)).catch(rethrow);
    return { path, isDirectory };
  }

  async exists(path: string): Promise<boolean> {
    return this.find(path).then(
      () => true,
      () => false,
    );
  }

  async createFile(path: string): Promise<void> {
    if (await this.exists(path)) return;
    this.refuseWhenFull();
    const parent = await this.folder(parentOf(path));
    await parent.getFileHandle(nameOf(path), { create: true }).catch(rethrow);
  }

  async createFolder(path: string): Promise<void> {
    const parent = await this.folder(parentOf(path));
    await parent.getDirectoryHandle(nameOf(path), { create: true }).catch(rethrow);
  }

  /** With all its parents, for the folders that a phone has from the first day. */
  async createFolders(path: string): Promise<void> {
    let folder = await this.root();
    for (const name of names(path)) folder = await folder.getDirectoryHandle(name, { create: true });
  }

  async list(path: string): Promise<StoredEntry[]> {
    const entries: StoredEntry[] = [];
    for await (const [name, handle] of (await this.folder(path)).entries()) {
      entries.push({ path: tidyPath(`${path}/${name}`), isDirectory: handle.kind === 'directory' });
    }
    return entries.sort((a, b) => a.path.localeCompare(b.path));
  }

  async read(path: string): Promise<File> {
    const handle = await (await this.folder(parentOf(path))).getFileHandle(nameOf(path)).catch(rethrow);
    return handle.getFile();
  }

  async write(path: string, data: Blob | string | BufferSource, position = 0): Promise<void> {
    await this.change(path, (file) => file.write({ type: 'write', position, data: data as Blob }));
  }

  async truncate(path: string, size: number): Promise<void> {
    await this.change(path, (file) => file.truncate(size));
  }

  async remove(path: string, options: { withContent: boolean }): Promise<void> {
    const parent = await this.folder(parentOf(path));
    for (const listener of this.removalListeners) await listener(path);
    await parent.removeEntry(nameOf(path), { recursive: options.withContent }).catch(rethrow);
  }

  /** Everything, as on a new phone. */
  async clear(): Promise<void> {
    const root = await this.root();
    for await (const name of root.keys()) await root.removeEntry(name, { recursive: true });
  }

  /** A change replaces the file as a whole when it is complete, so a killed browser leaves the old one or the new. */
  private async change(path: string, work: (file: FileSystemWritableFileStream) => Promise<void>): Promise<void> {
    this.refuseWhenFull();
    const handle = await (await this.folder(parentOf(path))).getFileHandle(nameOf(path)).catch(rethrow);
    const file = await handle.createWritable({ keepExistingData: true }).catch(rethrow);
    try {
      await work(file);
      await file.close();
    } catch (error) {
      await file.abort().catch(() => undefined); // closed or broken already; the first error is the one that counts
      throw asFileError(error);
    }
  }

  private refuseWhenFull(): void {
    if (this.isFull) throw new FileError(FileErrorCode.QUOTA_EXCEEDED);
  }

  private async folder(path: string): Promise<FileSystemDirectoryHandle> {
    let folder = await this.root();
    for (const name of names(path)) folder = await folder.getDirectoryHandle(name).catch(rethrow);
    return folder;
  }

  private async root(): Promise<FileSystemDirectoryHandle> {
    let folder = await navigator.storage.getDirectory();
    for (const name of names(ROOT)) folder = await folder.getDirectoryHandle(name, { create: true });
    return folder;
  }
}

function names(path: string): string[] {
  return path.split('/').filter(Boolean);
}

function rethrow(error: unknown): never {
  throw asFileError(error);
}
