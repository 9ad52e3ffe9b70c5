import { Injectable, inject } from '@angular/core';
import { FileSystem } from 'core/utils/files/FileSystem';
import { Log } from 'core/utils/log/Log';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** The ids of the requests whose file was copied to its end. */
class QueuedFileStorage extends LocalStorageApp<string[]> {
  constructor() {
    super('queued_files');
  }

  load(): string[] {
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
  private readonly copied = new Set(this.storage.load());
  private readonly copying = new Map<string, Promise<void>>();

  /** For a request that is in the queue, by its id. */
  async keep(reqId: string, file: string): Promise<void> {
    const data = this.files.getStandardDirectory('dataDirectory');
    const isSafe = !data || file.startsWith(data);
    if (isSafe || this.copied.has(reqId) || this.copying.has(reqId)) return;
    const copying = this.copy(reqId, file);
    this.copying.set(reqId, copying);
    await copying;
    this.copying.delete(reqId);
  }

  /** What is to be sent for the request. */
  async find(reqId: string, file: string): Promise<string> {
    await this.copying.get(reqId);
    return this.copied.has(reqId) ? this.placeOf(reqId) : file;
  }

  /** The request is done with. */
  async forget(reqId: string): Promise<void> {
    await this.copying.get(reqId);
    if (!this.copied.delete(reqId)) return;
    this.store();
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
      this.store();
    } catch (error) {
      this.log.warn('The photo stays where the camera has left it', error);
      // On a full phone there may be a part of it.
      await this.files.removeFile(this.placeOf(reqId)).catch(() => undefined);
    }
  }

  private store(): void {
    this.storage.set([...this.copied]);
  }

  /** An update of the app may move its folders. */
  private placeOf(reqId: string): string {
    return `${this.folder}/${reqId}.jpg`;
  }

  private get folder(): string {
    return `${this.files.getStandardDirectory('dataDirectory')}queue`;
  }
}
