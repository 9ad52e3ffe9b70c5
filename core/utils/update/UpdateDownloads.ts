import { Injectable, inject } from '@angular/core';
import type { FileEntry } from 'core/utils/files/entries';
import { FileDownloadService } from 'core/utils/files/FileDownloadService';

/** Otherwise a connection that has died without a word would be the last update of this start. */
const LONGEST_SILENCE_MS = 60_000;

/** Loads files from the update servers. Their credentials travel in a header, for addresses get into the log. */
@Injectable({ providedIn: 'root' })
export class UpdateDownloads {
  private readonly downloads = inject(FileDownloadService);

  download(url: string, target: string): Promise<FileEntry> {
    const address = new URL(url);
    const credentials = [address.username, address.password].map(decodeURIComponent).join(':');
    address.username = address.password = '';
    const headers: Record<string, string> = credentials === ':' ? {} : { Authorization: `Basic ${btoa(credentials)}` };
    return this.downloads.download(address.href, target, { headers, longestSilenceMs: LONGEST_SILENCE_MS });
  }
}
