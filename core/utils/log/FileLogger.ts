import { Zip, ZipDeflate, strToU8 } from 'fflate';
import { NotLoaded } from 'core/utils/errors/$error';

type Failure = (error: unknown) => void;

interface PhoneFile {
  name: string;
  nativeURL: string;
  createWriter(success: (writer: PhoneFileWriter) => void, failure: Failure): void;
  remove(success: () => void, failure: Failure): void;
}

interface PhoneFileWriter {
  onwriteend?: () => void;
  onerror?: Failure;
  write(data: Blob): void;
}

interface PhoneDirectory {
  getFile(name: string, options: { create: boolean }, success: (file: PhoneFile) => void, failure: Failure): void;
  createReader(): { readEntries(success: (entries: PhoneFile[]) => void, failure: Failure): void };
}

interface FileBridge {
  resolveLocalFileSystemURL(url: string, success: (directory: PhoneDirectory) => void, failure: Failure): void;
  cordova?: { file?: { dataDirectory?: string } };
}

/** Packs a text, piece by piece as it comes, into an archive in the app's private directory. */
export class FileLogger {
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

    const directory = await openDataDirectory();
    const archive = await new Promise<PhoneFile>((resolve, reject) =>
      directory.getFile(`${this.name}.zip`, { create: true }, resolve, reject),
    );
    const writer = await new Promise<PhoneFileWriter>((resolve, reject) => archive.createWriter(resolve, reject));
    await new Promise<void>((resolve, reject) => {
      writer.onwriteend = resolve;
      writer.onerror = reject;
      writer.write(new Blob(this.chunks, { type: 'application/zip' }));
    });
    return archive.nativeURL;
  }
}

/** Removes the archives whose names begin like this. */
export async function removeArchives(prefix: string): Promise<void> {
  const reader = (await openDataDirectory()).createReader();
  for (;;) {
    const files = await new Promise<PhoneFile[]>((resolve, reject) => reader.readEntries(resolve, reject));
    if (!files.length) return;
    for (const file of files) {
      if (!file.name.startsWith(prefix) || !file.name.endsWith('.zip')) continue;
      await new Promise<void>((resolve, reject) => file.remove(resolve, reject));
    }
  }
}

function openDataDirectory(): Promise<PhoneDirectory> {
  const phone = window as unknown as FileBridge;
  return new Promise((resolve, reject) => {
    const directory = phone.cordova?.file?.dataDirectory;
    if (directory) phone.resolveLocalFileSystemURL(directory, resolve, reject);
    else reject(new NotLoaded('No file system'));
  });
}
