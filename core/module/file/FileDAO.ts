import { Injectable, inject } from '@angular/core';
import { File } from 'core/module/file/File';
import { FileProxy, type MemoOfFiles } from 'core/module/file/FileProxy';
import type { AttachmentRecord, FileRecord } from 'core/module/file/FileRecord';
import { FileStorageBroker } from 'core/module/file/FileStorageBroker';
import { ConnectionFailedException } from 'core/utils/errors/$error';
import { DAO } from 'core/utils/http/DAO';
import { Log } from 'core/utils/log/Log';
import { ToastService } from 'core/utils/toast/ToastService';

/** Documents and pictures of users, sites, memos, cases and absences. */
@Injectable({ providedIn: 'root' })
export class FileDAO extends DAO {
  private readonly log = inject(Log);
  private readonly proxy = inject(FileProxy);
  private readonly storage = inject(FileStorageBroker);
  private readonly toasts = inject(ToastService);

  /** Nothing for a site without a list. */
  mapZoneFiles(records: FileRecord[] | null | undefined): File[] | undefined {
    return Array.isArray(records) ? records.map((record) => new File(record)) : undefined;
  }

  mapAttachments(records: AttachmentRecord[] | null | undefined): File[] {
    return (records ?? []).map(
      // Without its ending no app could open the copy.
      ({ filename, url, ...record }) =>
        new File({ ...record, name: filename, awsUrl: url, file_name: record.file_name ?? filename }),
    );
  }

  listForUser(canceller?: PromiseLike<unknown>): Promise<File[]> {
    return this.proxy.listForUser(canceller);
  }

  /** Also gives the files to the memo. */
  listForMemo(memo: MemoOfFiles): Promise<File[]> {
    return this.makeCancellable(this.proxy, 'listForMemo', (files) => (memo.files = files), memo.id);
  }

  /** The address of the copy on the phone. A file without one is loaded first; that of a memo through the memo. */
  getPath(file: File, memo?: MemoOfFiles): Promise<string> {
    return this.proxy.getPath(file, memo);
  }

  /** Keeps a copy for the time without a connection. Tells the user when that fails. */
  async cacheFile(file: File, memo?: MemoOfFiles): Promise<void> {
    try {
      await this.proxy.download(file, memo);
    } catch (failure) {
      this.tellFailure(failure);
    }
  }

  tellFailure(failure: unknown): void {
    this.log.warn('Can not download file', failure);
    const isOffline = failure instanceof ConnectionFailedException;
    this.toasts.showLongToast(isOffline ? 'NETWORK_CONNECTION_REQUIRED' : 'CANT_DOWNLOAD_FILE');
  }

  /** Marks the files that have a copy on this phone. */
  checkFilesCacheStatus<T extends readonly File[] | null | undefined>(files: T): Promise<T> {
    return this.storage.checkIfFilesExist(files);
  }

  async removeFileFromCache(file: File): Promise<void> {
    await this.storage.removeFile(file);
    file.download = file.storedFile = undefined;
  }
}
