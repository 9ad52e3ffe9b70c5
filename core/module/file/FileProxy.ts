/*
 * Turns server records into File objects and brings their copies to the phone. Lists pass through
 * the storage broker, which marks the files that have a whole copy. A path comes from a known copy
 * or from a download. Running downloads stand in the broker's map by path, so several askers share
 * one transfer, and each has its own File object updated at the end.
 */
import { Injectable, inject } from '@angular/core';
import { File, type DownloadProgress } from 'core/module/file/File';
import { FileBroker } from 'core/module/file/FileBroker';
import type { FileRecord } from 'core/module/file/FileRecord';
import { FileStorageBroker, type RunningDownload } from 'core/module/file/FileStorageBroker';
import { FileDownloadService } from 'core/utils/files/FileDownloadService';
import { FileSystem } from 'core/utils/files/FileSystem';

type Canceller = PromiseLike<unknown>;

/** A memo, as far as its files need it. */
export interface MemoOfFiles {
  id?: number;
  files?: File[];
}

/** Brings files to the phone, and knows which are there. */
@Injectable({ providedIn: 'root' })
export class FileProxy {
  private readonly broker = inject(FileBroker);
  private readonly downloads = inject(FileDownloadService);
  private readonly files = inject(FileSystem);
  private readonly storage = inject(FileStorageBroker);

  async listForUser(canceller?: Canceller): Promise<File[]> {
    return this.map((await this.broker.listForUser(canceller))?.files);
  }

  async listForMemo(memoId: number | undefined, canceller?: Canceller): Promise<File[]> {
    return this.map(await this.broker.listForMemo(memoId, canceller));
  }

  /** The address of the copy; a file without one is loaded first. */
  async getPath(file: File, memo?: MemoOfFiles): Promise<string> {
    return (file.inCache && file.storedFile?.nativeURL) || this.download(file, memo);
  }

  /** Who asks for a file that is on its way waits for that. */
  async download(file: File, memo?: MemoOfFiles): Promise<string> {
    const path = this.storage.getFilePath(file);
    const download = this.storage.downloads.get(path) ?? this.start(path, file, memo);
    // Everybody who asks gets the same object. It is filled in place by load, so the figures move
    // without further assignments.
    file.download = download.progress;
    try {
      const nativeURL = await download.done;
      file.storedFile = { nativeURL };
      file.inCache = true;
      return nativeURL;
    } catch (failure) {
      file.download = undefined;
      file.inCache = false;
      throw failure;
    }
  }

  private start(path: string, file: File, memo?: MemoOfFiles): RunningDownload {
    const { downloads } = this.storage;
    const progress: DownloadProgress = { progress: 0, size: 0 };
    // Also after a failure, so that the next call starts anew. The callback runs later than the
    // set below, even when load fails at once.
    const done = this.load(path, file, progress, memo).finally(() => downloads.delete(path));
    const download = { progress, done };
    downloads.set(path, download);
    return download;
  }

  private async load(path: string, file: File, progress: DownloadProgress, memo?: MemoOfFiles): Promise<string> {
    const { id, awsUrl, file_size: announced } = file;
    const follow = ({ loaded, total }: { loaded: number; total?: number }) => {
      progress.size = loaded;
      // An announced size of 0 or none falls back on the total of the transfer; without either the
      // progress stays 0. With 453 of 1000 it becomes '45.3'.
      const whole = announced || total;
      if (whole) progress.progress = ((loaded / whole) * 100).toFixed(1);
    };
    const entry = await (memo
      ? this.broker.downloadMemoFile(id, path, memo.id, follow)
      : awsUrl
        ? this.broker.downloadAwsFile(awsUrl, path, follow)
        : this.broker.downloadFile(id, path, follow));
    const size = await this.files.getSize(entry);
    // A copy of the announced size is taken as it is. With another size, or none announced,
    // refuseMessage may reject it, and then done rejects for everybody who waits.
    if (size !== announced) await this.downloads.refuseMessage(entry, size);
    return entry.nativeURL;
  }

  private map(records: FileRecord[] | null | undefined): Promise<File[]> {
    const files = Array.isArray(records) ? records.map((record) => new File(record)) : [];
    return this.storage.checkIfFilesExist(files);
  }
}
