import { Injectable, inject } from '@angular/core';
import type { FileEntry } from 'core/utils/files/entries';
import { FileDownloadService } from 'core/utils/files/FileDownloadService';

/** Loads files from the update servers. Their credentials travel in a header, for addresses get into the log. */
@Injectable({ providedIn: 'root' })
export class UpdateDownloads {
  private readonly downloads = inject(FileDownloadService);

  download(url: string, target: string): Promise<FileEntry> {
    const address = new URL(url);
    const credentials = [address.username, address.password].map(decodeURIComponent).join(':');
    address.username = address.password = '';
    const headers: Record<string, string> = credentials === ':' ? {} : { Authorization: `Basic ${btoa(credentials)}` };
    return this.downloads.download(address.href, target, { headers });
  }
}
