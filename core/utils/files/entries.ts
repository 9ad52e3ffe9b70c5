import { Failure, Success } from 'core/utils/plugin/callbacks';

/** A file or directory as the phone hands it out. */
export interface Entry {
  name: string;
  isFile: boolean;
  isDirectory: boolean;
  /** The address under which other facilities of the phone find it. */
  nativeURL: string;
  copyTo(parent: DirectoryEntry, newName: string, ok: Success<Entry>, err: Failure): void;
  remove(ok: Success, err: Failure): void;
}

export interface FileEntry extends Entry {
  file(ok: Success<File>, err: Failure): void;
  createWriter(ok: Success<FileWriter>, err: Failure): void;
}

export interface DirectoryEntry extends Entry {
  getFile(name: string, options: { create: boolean }, ok: Success<FileEntry>, err: Failure): void;
  getDirectory(name: string, options: { create: boolean }, ok: Success<DirectoryEntry>, err: Failure): void;
  /** Gives the entries in portions; an empty one is the last. */
  createReader(): { readEntries(ok: Success<Entry[]>, err: Failure): void };
  removeRecursively(ok: Success, err: Failure): void;
}

export interface FileWriter {
  onwriteend: (() => void) | null;
  onerror: ((error: unknown) => void) | null;
  write(data: Blob | string): void;
  truncate(size: number): void;
}

export type StandardDirectory =
  'applicationDirectory' | 'applicationStorageDirectory' | 'dataDirectory' | 'cacheDirectory' | 'externalRootDirectory';

/** Where the phone's shell puts its file facility. */
export interface FileBridge {
  resolveLocalFileSystemURL(url: string, ok: Success<Entry>, err: Failure): void;
  cordova?: {
    file?: Partial<Record<StandardDirectory, string>>;
    exec(ok: Success<number | string>, err: Failure, service: 'File', action: 'getFreeDiskSpace', args: []): void;
  };
}
