import { Injectable, NgZone, inject } from '@angular/core';
import { PlatformNotSupported } from 'core/utils/errors/$error';
import { DirectoryEntry, Entry, FileBridge, FileEntry, FileWriter, StandardDirectory } from 'core/utils/files/entries';
import { Platform } from 'core/utils/platform/Platform';
import { answerWithin, NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { Failure, Success } from 'core/utils/plugin/callbacks';

const LONGEST_OPERATION_MS = 30_000;
const KILOBYTES_PER_GB = 1e6;
const BYTES_PER_KILOBYTE = 1024;

/** The files and directories of the phone. Failures are the phone's own errors, or `NO_ANSWER`. */
@Injectable({ providedIn: 'root' })
export class FileSystem {
  private readonly platform = inject(Platform);
  private readonly zone = inject(NgZone);

  /** The packaged files that updates never replace: icons, sounds. */
  getPersistentAppDirectory(): string {
    return './';
  }

  /** Nothing outside of a phone. */
  getSQLiteDirectory(): string | undefined {
    const root = this.getStandardDirectory('applicationStorageDirectory');
    return root && root + (this.platform.isIOS ? 'Library/LocalDatabase/' : 'databases/');
  }

  /** The packaged web files as the phone's own services see them. */
  getNativeAppDirectory(): string {
    if (!this.platform.isIOS) return 'file:///android_asset/www/';
    return `${this.getStandardDirectory('applicationDirectory')}www/`;
  }

  /** Shared by all apps. */
  getExternalRootDirectory(): string | undefined {
    return this.getStandardDirectory('externalRootDirectory');
  }

  /** Nothing outside of a phone. */
  getStandardDirectory(name: StandardDirectory): string | undefined {
    return bridge().cordova?.file?.[name];
  }

  async getFreeDiskSpaceInGB(): Promise<string> {
    const { cordova } = bridge();
    if (!cordova) throw new PlatformNotSupported();
    const free = await this.ask<number | string>((ok, err) => cordova.exec(ok, err, 'File', 'getFreeDiskSpace', []));
    // An iPhone tells bytes, as a text.
    const kilobytes = Number(free) / (this.platform.isIOS ? BYTES_PER_KILOBYTE : 1);
    return (kilobytes / KILOBYTES_PER_GB).toFixed(1);
  }

  getEntry(path: string): Promise<Entry> {
    if (this.platform.isBrowser) return Promise.reject(new PlatformNotSupported());
    return this.ask((ok, err) => bridge().resolveLocalFileSystemURL(path, ok, err));
  }

  /** The file at the path, made empty when it is missing. */
  async touch(path: string): Promise<FileEntry> {
    const [parentPath, name] = parentAndName(path);
    const parent = await this.getDirectory(parentPath);
    return this.ask((ok, err) => parent.getFile(name, { create: true }, ok, err));
  }

  /** In bytes. */
  async getSize(entry: FileEntry): Promise<number> {
    const { size } = await this.ask<File>((ok, err) => entry.file(ok, err));
    return size;
  }

  /** The whole content; nothing when reading breaks off. */
  async readFileEntry(entry: FileEntry): Promise<string | undefined> {
    const content = await this.read(entry, 'readAsText');
    return typeof content === 'string' ? content : undefined;
  }

  async readBytes(entry: FileEntry): Promise<Uint8Array<ArrayBuffer>> {
    const content = await this.read(entry, 'readAsArrayBuffer');
    if (typeof content === 'string' || !content) throw new Error(`Reading broke off: ${entry.name}`);
    return new Uint8Array(content);
  }

  async readJSON(file: string | FileEntry): Promise<unknown> {
    const entry = typeof file === 'string' ? ((await this.getEntry(file)) as FileEntry) : file;
    const text = await this.readFileEntry(entry);
    return text === undefined ? undefined : (JSON.parse(text) as unknown);
  }

  /** Replaces the content. */
  async write(entry: FileEntry, content: Blob): Promise<void> {
    const writer = await this.ask<FileWriter>((ok, err) => entry.createWriter(ok, err));
    const step = (write: () => void) =>
      this.ask<void>((ok, err) => {
        writer.onwriteend = () => ok();
        writer.onerror = err;
        write();
      });
    await step(() => writer.truncate(0));
    await step(() => writer.write(content));
  }

  async removeFile(path: string): Promise<void> {
    const entry = await this.getEntry(path);
    await this.ask<void>((ok, err) => entry.remove(ok, err));
  }

  async removeDirectory(directory: string | DirectoryEntry): Promise<void> {
    const entry = typeof directory === 'string' ? await this.getDirectory(directory) : directory;
    await this.ask<void>((ok, err) => entry.removeRecursively(ok, err));
  }

  /** An existing directory stays as it is. The parent must exist. */
  async createDirectory(path: string): Promise<DirectoryEntry> {
    const [parentPath, name] = parentAndName(path);
    const parent = await this.getDirectory(parentPath);
    return this.ask((ok, err) => parent.getDirectory(name, { create: true }, ok, err));
  }

  /** Makes every missing directory of the path. */
  async createNestedDirectory(path: string): Promise<void> {
    const [parent, name] = parentAndName(path);
    const exists = await this.getEntry(path).then(
      () => true,
      (failure) => {
        if (failure === NO_ANSWER) throw failure; // nor would the phone answer for the folders above
        return false;
      },
    );
    if (exists) return;
    if (!parent || !name) throw new Error(`No part of the path exists: ${path}`);
    await this.createNestedDirectory(parent);
    await this.createDirectory(path);
  }

  /** Removes the directory with everything in it and makes it again, empty. */
  async clearDirectory(path: string): Promise<void> {
    await this.removeDirectory(path);
    await this.createDirectory(path);
  }

  /** Copies a file or directory; the directories above the destination are made. */
  async copy(source: string, destination: string): Promise<void> {
    const [parentPath, name] = parentAndName(destination);
    await this.createNestedDirectory(parentPath);
    const [entry, parent] = await Promise.all([this.getEntry(source), this.getDirectory(parentPath)]);
    await this.ask((ok, err) => entry.copyTo(parent, name, ok, err));
  }

  async listFiles(path: string): Promise<Entry[]> {
    const reader = (await this.getDirectory(path)).createReader();
    const entries: Entry[] = [];
    for (;;) {
      const portion = await this.ask<Entry[]>((ok, err) => reader.readEntries(ok, err));
      if (!portion.length) return entries;
      entries.push(...portion);
    }
  }

  /** With the page's own reader: what the phone hands out is not always a file as the browser knows it. */
  private async read(entry: FileEntry, how: 'readAsText' | 'readAsArrayBuffer'): Promise<FileReader['result']> {
    const file = await this.ask<File>((ok, err) => entry.file(ok, err));
    const reader = new FileReader();
    return this.ask((ok) => {
      reader.onloadend = () => ok(reader.result);
      reader[how](file);
    });
  }

  private getDirectory(path: string): Promise<DirectoryEntry> {
    return this.getEntry(path) as Promise<DirectoryEntry>;
  }

  /** The phone answers from outside Angular's zone. */
  private ask<Answer>(call: (ok: Success<Answer>, err: Failure) => void): Promise<Answer> {
    return answerWithin<Answer>(LONGEST_OPERATION_MS, (resolve, reject) =>
      call(
        (answer) => this.zone.run(() => resolve(answer)),
        (error) => this.zone.run(() => reject(error)),
      ),
    );
  }
}

/** A directory's path may end with "/"; the parent's does, unless there is none. */
function parentAndName(path: string): [parent: string, name: string] {
  const plain = path.replace(/\/+$/, '');
  const slash = plain.lastIndexOf('/');
  return [plain.slice(0, slash + 1), plain.slice(slash + 1)];
}

function bridge(): FileBridge {
  return window as unknown as FileBridge;
}
