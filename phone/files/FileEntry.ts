/*
 * Adds to an entry what only files can do: hand out their content, or a writer that starts at
 * position 0.
 */
import type { Callback } from 'phone/bridge/calls';
import { Entry, readFile } from 'phone/files/Entry';
import { FileWriter } from 'phone/files/FileWriter';

export class FileEntry extends Entry {
  readonly isFile = true;
  readonly isDirectory = false;

  file(ok: Callback<File>, err?: Callback): void {
    this.answer('file', ok, err, () => readFile(this.path));
  }

  createWriter(ok: Callback<FileWriter>, err?: Callback): void {
    // The writer needs the present length for its seeks, so a file that cannot be read fails here
    // already.
    this.answer('createWriter', ok, err, async () => new FileWriter(this.path, (await readFile(this.path)).size));
  }
}
