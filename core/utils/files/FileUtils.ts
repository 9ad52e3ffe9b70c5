/*
 * Reads and replaces one text file. Both ways go through `open`, which makes the directory and the
 * file first, so a file that was never written reads as an empty text.
 */
import { FileEntry } from 'core/utils/files/entries';
import { FileSystem } from 'core/utils/files/FileSystem';
import { service } from 'core/utils/service';

/** One text file below a directory that is made when it is missing. */
export class FileUtils {
  private readonly files = service(FileSystem);

  constructor(
    private readonly storageRoot: string,
    private readonly directory: string,
    private readonly fileName: string,
  ) {}

  async read(): Promise<string | undefined> {
    return this.files.readFileEntry(await this.open());
  }

  /** Replaces the file's content. */
  async write(text: string): Promise<void> {
    await this.files.write(await this.open(), new Blob([text], { type: 'text/plain' }));
  }

  private async open(): Promise<FileEntry> {
    // The root may come with or without its closing slash.
    const directory = `${this.storageRoot.replace(/\/?$/, '/')}${this.directory}`;
    // Makes only the last directory; the one above it must exist.
    await this.files.createDirectory(directory);
    return this.files.touch(`${directory}/${this.fileName}`);
  }
}
