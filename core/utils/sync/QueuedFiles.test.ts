/*
 * Checks what becomes of a photo when its copy fails, and when the app dies while copying. A set
 * of paths plays the file system, and end decides how a copy ends. Each startApp makes a new
 * QueuedFiles, which finds what the one before has left in localStorage.
 */
import { TestBed } from '@angular/core/testing';
import { FileSystem } from 'core/utils/files/FileSystem';
import { QueuedFiles } from 'core/utils/sync/QueuedFiles';

const PHOTO = 'file:///cache/1.jpg';
const COPY = 'file:///data/queue/photo.jpg';

let files: Set<string>;
/** What becomes of a copy that was begun. */
let end: () => Promise<void>;

beforeEach(() => {
  // Otherwise the next QueuedFiles would take up the entries of the test before.
  localStorage.clear();
  files = new Set([PHOTO]);
});

function startApp(): QueuedFiles {
  const system = {
    getStandardDirectory: () => 'file:///data/',
    copy: (_source: string, destination: string) => {
      // The path exists before the copy has ended, as a part of a file would.
      files.add(destination);
      return end();
    },
    removeFile: (path: string) => Promise.resolve(void files.delete(path)),
  };
  // Without this, the second start would not get a new instance that reads the storage again.
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({ providers: [{ provide: FileSystem, useValue: system }] });
  return TestBed.inject(QueuedFiles);
}

it('A photo that the phone has no room to copy is sent from where it lies, and no part of a copy stays', async () => {
  end = () => Promise.reject(new Error('No space left'));
  const queued = startApp();
  await queued.keep('photo', PHOTO);
  expect(await queued.find('photo', PHOTO)).toBe(PHOTO);
  expect([...files]).toEqual([PHOTO]);
});

it('A copy during which the app was killed is made at the next start, and goes with its request', async () => {
  // Never settles, so keep is not awaited below; it has stored the original before the copy began.
  end = () => new Promise(() => undefined);
  void startApp().keep('photo', PHOTO);
  end = () => Promise.resolve();
  const queued = startApp();
  // Waits for the copy that the constructor has begun again.
  expect(await queued.find('photo', PHOTO)).toBe(COPY);
  await queued.forget('photo');
  expect([...files]).toEqual([PHOTO]);
});
