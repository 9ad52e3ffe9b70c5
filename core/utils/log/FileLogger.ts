import { Zip, ZipDeflate, strToU8 } from 'fflate';
import { NotLoaded } from 'core/utils/errors/$error';
import { FileSystem } from 'core/utils/files/FileSystem';
import { service } from 'core/utils/service';

/** Packs a text, piece by piece as it comes, into an archive in the app's private directory. */
export class FileLogger {
  private readonly files = service(FileSystem);
  private readonly chunks: Uint8Array<ArrayBuffer>[] = [];
  private readonly zip = new Zip((error, chunk) => {
    if (error) throw error;
    this.chunks.push(chunk);
  });
  private text?: ZipDeflate;

  constructor(private readonly name = 'log') {}

  writeLog(text: string): void {
    if (!this.text) {
      this.text = new ZipDeflate(`${this.name}.txt`);
      this.zip.add(this.text);
    }
    this.text.push(strToU8(text));
  }

  /** Resolves with the native URL of the archive. Nothing can be written afterwards. */
  async zipLog(): Promise<string> {
    if (!this.text) throw new NotLoaded('Nothing was written');
    this.text.push(new Uint8Array(0), true);
    this.zip.end();

    const archive = await this.files.touch(`${this.files.getStandardDirectory('dataDirectory')}${this.name}.zip`);
    await this.files.write(archive, new Blob(this.chunks, { type: 'application/zip' }));
    return archive.nativeURL;
  }
}
