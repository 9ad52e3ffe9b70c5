import { TestBed } from '@angular/core/testing';
import { FileSystem } from 'core/utils/files/FileSystem';
import { QueuedFiles } from 'core/utils/sync/QueuedFiles';

it('A photo that the phone has no room to copy is sent from where it lies, and no part of a copy stays', async () => {
  const files = new Set(['file:///cache/1.jpg']);
  const system = {
    getStandardDirectory: () => 'file:///data/',
    copy: (_source: string, destination: string) => {
      files.add(destination);
      return Promise.reject(new Error('No space left'));
    },
    removeFile: (path: string) => Promise.resolve(void files.delete(path)),
  };
  TestBed.configureTestingModule({ providers: [{ provide: FileSystem, useValue: system }] });
  const queued = TestBed.inject(QueuedFiles);
  await queued.keep('photo', 'file:///cache/1.jpg');
  expect(await queued.find('photo', 'file:///cache/1.jpg')).toBe('file:///cache/1.jpg');
  expect([...files]).toEqual(['file:///cache/1.jpg']);
});
