import { Injectable, inject } from '@angular/core';
import { FileSystem } from 'core/utils/files/FileSystem';
import { Log } from 'core/utils/log/Log';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** The id of a request, and its file itself: one that is still being copied, or needs no copy. */
type Original = [reqId: string, file: string];

/** Of a request whose file was copied to its end, the id alone. */
class QueuedFileStorage extends LocalStorageApp<(string | Original)[]> {
  constructor() {
    super('queued_files');
  }

  load(): (string | Original)[] {
    try {
      return this.get() ?? [];
    } catch {
      return []; // the originals are sent, if they are still there
    }
  }
}

/**
 * The queue's own copies of the photos that it has to send. A photo lies where the camera has left it: phones empty that
 * folder when they need room, and some then give its name to the next photo.
 */
@Injectable({ providedIn: 'root' })
export class QueuedFiles {
  private readonly files = inject(FileSystem);
  private readonly log = inject(Log);
  private readonly storage = new QueuedFileStorage();
  private readonly copied = new Set<string>();
  private readonly originals = new Map<string, string>();
  private readonly copying = new Map<string, Promise<void>>();

  constructor() {
    for (const entry of this.storage.load()) {
      if (typeof entry === 'string') this.copied.add(entry);
      else void this.keep(...entry); // the app may have been killed during the copy
    }
  }

  /** For a request that is in the queue, by its id. */
  async keep(reqId: string, file: string): Promise<void> {
    const data = this.files.getStandardDirectory('dataDirectory');
    if (!data || this.copied.has(reqId) || this.copying.has(reqId)) return;
    this.originals.set(reqId, file);
    this.store();
    if (file.startsWith(data)) return; // no phone empties that folder
    const copying = this.copy(reqId, file);
    this.copying.set(reqId, copying);
    await copying;
    this.copying.delete(reqId);
  }

  /** Whether a request waits with the file of this name, which lies in the app's own folder. */
  isNeeded(name: string): boolean {
    return [...this.originals.values()].some((file) => file.endsWith(`/${name}`));
  }

  /** What is to be sent for the request. */
  async find(reqId: string, file: string): Promise<string> {
    await this.copying.get(reqId);
    return this.copied.has(reqId) ? this.placeOf(reqId) : file;
  }

  /** The request is done with. */
  async forget(reqId: string): Promise<void> {
    await this.copying.get(reqId);
    const isCopied = this.copied.delete(reqId);
    if (this.originals.delete(reqId) || isCopied) this.store();
    if (!isCopied) return;
    await this.files
      .removeFile(this.placeOf(reqId))
      .catch((error: unknown) => void this.log.warn('Copy of a sent photo not removed', error));
  }

  /** With the queue itself. */
  async clear(): Promise<void> {
    await this.files.removeDirectory(this.folder).catch(() => undefined); // mostly there is none
  }

  private async copy(reqId: string, file: string): Promise<void> {
    try {
      await this.files.copy(file, this.placeOf(reqId));
      this.copied.add(reqId);
    } catch (error) {
      this.log.warn('The photo stays where the camera has left it', error);
      // On a full phone there may be a part of it.
      await this.files.removeFile(this.placeOf(reqId)).catch(() => undefined);
    }
    this.originals.delete(reqId);
    this.store();
  }

  private store(): void {
    this.storage.set([...this.copied, ...this.originals]);
  }

  /** An update of the app may move its folders. */
  private placeOf(reqId: string): string {
    return `${this.folder}/${reqId}.jpg`;
  }

  private get folder(): string {
    return `${this.files.getStandardDirectory('dataDirectory')}queue`;
  }
}
