import { Injectable, NgZone, inject } from '@angular/core';
import { ConnectionFailedException, DownloadFailedException, PlatformNotSupported } from 'core/utils/errors/$error';
import type { FileEntry } from 'core/utils/files/entries';
import { FileSystem } from 'core/utils/files/FileSystem';
import { LONGEST_SILENCE_MS } from 'core/utils/files/Transfer';
import { splitPath } from 'core/utils/helpers/texts';
import { NetworkService } from 'core/utils/network/NetworkService';
import { answerWithin, NO_ANSWER } from 'core/utils/plugin/answerWithin';
import type { Failure, Success } from 'core/utils/plugin/callbacks';

interface Report {
  loaded: number;
  total?: number;
}

interface NativeTransfer {
  onprogress: ((report: Report) => void) | null;
  abort(): void;
  download(
    url: string,
    target: string,
    ok: Success<FileEntry>,
    err: Failure,
    trustAllHosts: boolean,
    options: { headers: Record<string, string> },
  ): void;
}

interface Download {
  headers?: Record<string, string>;
  onProgress?: (report: Report) => void;
}

/** A phone reports every few kilobytes. */
const REFRESH_MS = 200;
/** A refusal, or the login page of a hotel; plans and photos are larger. */
const LARGEST_MESSAGE = 100_000;

/** Loads files onto the phone, each beside the others and beside the app's requests. */
@Injectable({ providedIn: 'root' })
export class FileDownloadService {
  private readonly files = inject(FileSystem);
  private readonly network = inject(NetworkService);
  private readonly zone = inject(NgZone);

  /** Resolves with the written file, in a directory that is made when it is missing. */
  async download(url: string, target: string, { headers = {}, onProgress }: Download = {}): Promise<FileEntry> {
    if (!this.network.online) throw new ConnectionFailedException();
    const { FileTransfer } = window as unknown as { FileTransfer?: new () => NativeTransfer };
    if (!FileTransfer) throw new PlatformNotSupported();
    await this.files.createNestedDirectory(splitPath(target).root);
    const transfer = new FileTransfer();
    let shownAt = 0;
    let patientUntil = 0;
    transfer.onprogress = (report) => {
      patientUntil = performance.now() + LONGEST_SILENCE_MS;
      onProgress?.(report);
      if (performance.now() - shownAt < REFRESH_MS) return;
      shownAt = performance.now();
      this.zone.run(() => undefined);
    };
    const load = (resolve: Success<FileEntry>, reject: Failure) =>
      transfer.download(
        url,
        target,
        (entry) => this.zone.run(() => resolve(entry)),
        (failure) => this.zone.run(() => reject(failure)),
        false,
        { headers },
      );
    try {
      return await answerWithin(LONGEST_SILENCE_MS, load, () => patientUntil);
    } catch (failure) {
      if (failure === NO_ANSWER) transfer.abort();
      throw failure;
    }
  }

  /** Servers and gateways also refuse with a page that looks like a success. */
  async refuseMessage(entry: FileEntry, size: number): Promise<void> {
    if (size > LARGEST_MESSAGE) return;
    const text = (await this.files.readFileEntry(entry)) ?? '';
    if (/^\s*(<!doctype html|<html|\{\s*"status":\s*\d+)/i.test(text)) throw new DownloadFailedException();
  }
}
