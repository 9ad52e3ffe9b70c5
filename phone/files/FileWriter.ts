/*
 * Writes to one file and tells the app by events instead of callbacks per call. write() and
 * truncate() hand their work to change(), which marks the writer as busy, runs the work and then
 * tells write or error, followed by writeend. Position and length move only after the store has
 * succeeded, so a failed change leaves them as they were.
 */
import { answer, type Callback } from 'phone/bridge/calls';
import { FileError, FileErrorCode, asFileError } from 'phone/files/FileError';
import { store } from 'phone/files/store';

type Listener = Callback<{ type: string; target: FileWriter }>;

/** Writes at its position, one change at a time. */
export class FileWriter {
  readonly INIT = 0;
  readonly WRITING = 1;
  readonly DONE = 2;
  readyState = 0;
  position = 0;
  error: FileError | null = null;
  onwritestart?: Listener;
  onwrite?: Listener;
  onwriteend?: Listener;
  onerror?: Listener;

  constructor(
    private readonly path: string,
    public length: number,
  ) {}

  write(data: Blob | string | ArrayBuffer): void {
    // As a blob the content has a size in bytes; a text's own length would count "é" as one
    // instead of two.
    const content = new Blob([data]);
    this.change('write', async () => {
      await store.write(this.path, content, this.position);
      this.position += content.size;
      // Writing inside the file does not lengthen it: 3 bytes at position 2 of 10 leave 10, at
      // position 9 they make it 12.
      this.length = Math.max(this.length, this.position);
    });
  }

  truncate(size: number): void {
    this.change('truncate', async () => {
      await store.truncate(this.path, size);
      this.length = size;
      // A position behind the new end is pulled back to it.
      this.position = Math.min(this.position, size);
    });
  }

  /** A negative offset counts from the end. */
  seek(offset: number): void {
    this.refuseWhileWriting();
    // With a length of 10, -3 goes to 7, -20 to 0 and 15 to 10.
    this.position = offset < 0 ? Math.max(0, this.length + offset) : Math.min(offset, this.length);
  }

  private change(member: string, work: () => Promise<void>): void {
    // Throws straight to the caller, without an error event, and before anything has changed.
    this.refuseWhileWriting();
    this.readyState = this.WRITING;
    this.error = null;
    this.tell('writestart', this.onwritestart);
    const done = (error?: unknown) => {
      // Set before the listeners run, so that one of them can start the next change without being
      // refused.
      this.readyState = this.DONE;
      if (error) this.error = asFileError(error);
      if (error) this.tell('error', this.onerror);
      else this.tell('write', this.onwrite);
      this.tell('writeend', this.onwriteend);
    };
    answer(`file.${member}`, () => done(), done, work);
  }

  private refuseWhileWriting(): void {
    if (this.readyState === this.WRITING) throw new FileError(FileErrorCode.INVALID_STATE);
  }

  private tell(type: string, listener: Listener): void {
    listener?.({ type, target: this });
  }
}
