import { unzipSync } from 'fflate';
import * as _ from 'core/utils/_';
import type { FileEntry } from 'core/utils/files/entries';
import { FileSystem } from 'core/utils/files/FileSystem';
import { splitPath } from 'core/utils/helpers/texts';
import { service } from 'core/utils/service';
import type { SetFile } from 'core/utils/update/StartupManifest';
import { UpdateDownloads } from 'core/utils/update/UpdateDownloads';

/** In the name of every folder that holds a set. */
export const SET_FOLDER = 'auto-update-';

/** A set of scripts and styles that is being put together in a folder of its own. No file counts before it was checked. */
export class NewSet {
  readonly name = SET_FOLDER + _.randomString(10);
  readonly root: string;
  private readonly archives: string;
  private readonly downloads = service(UpdateDownloads);
  private readonly files = service(FileSystem);

  constructor(private readonly server: string) {
    this.root = `${this.files.getStandardDirectory('dataDirectory')}${this.name}/`;
    this.archives = `${this.files.getStandardDirectory('cacheDirectory')}${this.name}/`;
  }

  /** False when the set in use lacks the file, or has another than it should. */
  async copy({ filename, version }: SetFile, usedRoot: string): Promise<boolean> {
    try {
      await this.files.copy(usedRoot + filename, this.root + filename);
      return (await this.digest((await this.files.getEntry(this.root + filename)) as FileEntry)) === version;
    } catch {
      return false;
    }
  }

  /** Each file comes in an archive of its own. */
  async download({ filename, version }: SetFile): Promise<void> {
    const { name } = splitPath(filename);
    const archive = await this.downloads.download(`${this.server}${filename}.zip`, `${this.archives}${filename}.zip`);
    const content = unzipSync(await this.files.readBytes(archive), { filter: (entry) => entry.name === name })[name];
    if (!content) throw new Error(`The archive lacks its file: ${name}`);

    await this.files.createNestedDirectory(splitPath(this.root + filename).root);
    const file = await this.files.touch(this.root + filename);
    await this.files.write(file, new Blob([content]));
    const digest = await this.digest(file);
    if (digest !== version) throw new Error(`Hash check failed: ${name} should have ${version} and has ${digest}`);
  }

  async removeArchives(): Promise<void> {
    await this.files.removeDirectory(this.archives).catch(() => undefined); // the next update tries again
  }

  async remove(): Promise<void> {
    await this.removeArchives();
    await this.files.removeDirectory(this.root).catch(() => undefined);
  }

  /** Of what has reached the phone's storage. */
  private async digest(file: FileEntry): Promise<string> {
    const digest = await crypto.subtle.digest('SHA-1', await this.files.readBytes(file));
    return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('');
  }
}
