import { FileSystem } from 'core/utils/files/FileSystem';
import { service } from 'core/utils/service';
import { UpdateDownloads } from 'core/utils/update/UpdateDownloads';

/** Fetches a manifest of an update server, by way of a file of its own in the phone's cache. */
export class ManifestManager<Manifest> {
  private readonly downloads = service(UpdateDownloads);
  private readonly files = service(FileSystem);

  constructor(readonly name: string) {}

  async download(url: string): Promise<Manifest> {
    const target = `${this.files.getStandardDirectory('cacheDirectory')}${this.name}`;
    await this.files.removeFile(target).catch(() => undefined); // the first time there is none
    return (await this.files.readJSON(await this.downloads.download(url, target))) as Manifest;
  }
}
