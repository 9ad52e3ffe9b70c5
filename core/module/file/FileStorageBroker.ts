import { Injectable, inject } from '@angular/core';
import type { DownloadProgress, File } from 'core/module/file/File';
import type { FileEntry } from 'core/utils/files/entries';
import { FileSystem } from 'core/utils/files/FileSystem';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';

/** A copy that is being written. */
export interface RunningDownload {
  progress: DownloadProgress;
  /** Resolves with the address of the copy. */
  done: Promise<string>;
}

/** The copies of the server's files on this phone. All its users share them. */
@Injectable({ providedIn: 'root' })
export class FileStorageBroker {
  /** By their place: one file may stand in several lists. */
  readonly downloads = new Map<string, RunningDownload>();
  private readonly files = inject(FileSystem);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);

  /** Where the copy of a file is, or will be. */
  getFilePath({ id, file_name = '' }: File): string {
    const name = `${Number.isInteger(id) ? id : ''}-${file_name.replace(/[^a-zA-Z0-9.]/g, '_')}`;
    return `${this.files.getStandardDirectory('dataDirectory')}filecache/${name}`;
  }

  async removeFile(file: File): Promise<void> {
    file.inCache = false;
    await this.files.removeFile(this.getFilePath(file));
  }

  /** Finds out which files have a whole copy, one after the other. Never fails. */
  async checkIfFilesExist<T extends readonly File[] | null | undefined>(files: T): Promise<T> {
    if (this.platform.isBrowser) return files;
    for (const file of files ?? []) if (!(await this.check(file))) break;
    return files;
  }

  /** False when the phone does not answer: then it would not for the others either. */
  private async check(file: File): Promise<boolean> {
    const path = this.getFilePath(file);
    const before = this.downloads.get(path);
    try {
      const entry = (await this.files.getEntry(path)) as FileEntry;
      const size = await this.files.getSize(entry);
      const running = this.downloads.get(path);
      if (running) {
        file.inCache = false;
        file.download = running.progress;
      } else if (before) {
        return await this.check(file); // It has ended meanwhile, and the size is an old one.
      } else if (size === file.file_size) {
        file.storedFile = { nativeURL: entry.nativeURL, metaData: { size } };
        file.inCache = true;
      } else {
        this.log.warn(`"${file.file_name}" data size mismatch, removing file`, { size, expected: file.file_size });
        this.removeFile(file).catch(() => undefined); // The next check comes back to it.
      }
      return true;
    } catch (failure) {
      file.inCache = false;
      return failure !== NO_ANSWER;
    }
  }
}
