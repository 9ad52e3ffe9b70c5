/*
 * Lists the files of a user or a memo and downloads single files to a target path. Lists go
 * through the HTTP helper inherited from Broker. Downloads go through FileDownloadService instead,
 * so the private download() builds the URL and adds the session's token itself; links into another
 * storage bypass it.
 */
import { Injectable, inject } from '@angular/core';
import type { FileRecord } from 'core/module/file/FileRecord';
import type { FileEntry } from 'core/utils/files/entries';
import { FileDownloadService } from 'core/utils/files/FileDownloadService';
import { Broker } from 'core/utils/http/Broker';
import { UrlBuilder, type RouteParameters } from 'core/utils/http/UrlBuilder';
import { Log } from 'core/utils/log/Log';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';

type Canceller = PromiseLike<unknown>;
/**
 * The total may be missing, so a percentage cannot always be worked out.
 */
type OnProgress = (report: { loaded: number; total?: number }) => void;

/** The server's files. */
@Injectable({ providedIn: 'root' })
export class FileBroker extends Broker {
  private readonly downloads = inject(FileDownloadService);
  private readonly log = inject(Log);
  private readonly token = inject(TokenSessionStorage);
  private readonly urls = inject(UrlBuilder);

  /**
   * The list is wrapped in an object here, while listForMemo answers with the bare array. Either
   * may be null.
   */
  listForUser(canceller?: Canceller): Promise<{ files?: FileRecord[] } | null> {
    return this.httpGet('files', { canceller });
  }

  listForMemo(memoId: number | undefined, canceller?: Canceller): Promise<FileRecord[] | null> {
    return this.httpGet('memo/{memoId}/files', { ids: { memoId }, canceller });
  }

  downloadFile(fileId: number | undefined, target: string, onProgress: OnProgress): Promise<FileEntry> {
    return this.download('file/{fileId}', { fileId }, target, onProgress);
  }

  /**
   * Same file id as in downloadFile, but requested by way of the memo it belongs to.
   */
  downloadMemoFile(
    fileId: number | undefined,
    target: string,
    memoId: number | undefined,
    onProgress: OnProgress,
  ): Promise<FileEntry> {
    return this.download('memo/{memoId}/file/{fileId}', { memoId, fileId }, target, onProgress);
  }

  /** From another storage, which must not see the session's token. Its link is a secret too, and is not logged. */
  downloadAwsFile(url: string, target: string, onProgress: OnProgress): Promise<FileEntry> {
    this.log.info('Downloading an external file');
    return this.downloads.download(url, target, { onProgress });
  }

  private download(route: string, ids: RouteParameters, target: string, onProgress: OnProgress): Promise<FileEntry> {
    const url = this.urls.get(route, ids);
    // Read at each download, so a token renewed since the last one is used. Without a token the
    // headers stay empty rather than holding an undefined Authorization.
    const token = this.token.getToken();
    this.log.info(`Downloading ${url}`);
    return this.downloads.download(url, target, { onProgress, headers: token ? { Authorization: token } : {} });
  }
}
