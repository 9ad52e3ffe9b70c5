/*
 * Runs the real proxy and storage broker against a disk held in a map and a transfer that the test
 * ends by hand. A test asks for a path, waits until the transfers it expects are recorded, then
 * lets one end or break off and looks at the File objects. The disk and the list of transfers live
 * outside the suite, which empties both before each test.
 */
import { TestBed } from '@angular/core/testing';
import { File } from 'core/module/file/File';
import { FileProxy } from 'core/module/file/FileProxy';
import { FileStorageBroker } from 'core/module/file/FileStorageBroker';
import { ConnectionFailedException, DownloadFailedException } from 'core/utils/errors/$error';
import { FileSystem } from 'core/utils/files/FileSystem';
import { NetworkService } from 'core/utils/network/NetworkService';
import { Platform } from 'core/utils/platform/Platform';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';

/** Hands out what it is asked for when the test wants it to. */
class Transfer {
  static readonly all: Transfer[] = [];
  url = '';
  headers = {};
  onprogress?: (report: { loaded: number }) => void;
  end!: (size: number, text?: string) => void;
  breakOff!: () => void;

  download(url: string, path: string, ok: (entry: object) => void, err: (failure: object) => void, ...rest: object[]) {
    // The options are the second of the remaining arguments. Their headers land on the transfer
    // itself, where a test can read them.
    Object.assign(this, rest[1], { url });
    Transfer.all.push(this);
    this.end = (size, text = '') => {
      // The file lies on the disk before success is reported, because the proxy measures it right
      // after.
      disk.set(path, { size, text });
      ok({ nativeURL: path });
    };
    this.breakOff = () => err({ code: 3 });
  }
}

const disk = new Map<string, { size: number; text: string }>();

const files = {
  getStandardDirectory: () => 'file:///data/',
  createNestedDirectory: () => Promise.resolve(),
  // A missing path rejects, which a check takes as no copy here before it goes on to the next
  // file.
  getEntry: (path: string) => (disk.has(path) ? Promise.resolve({ nativeURL: path }) : Promise.reject({ code: 1 })),
  getSize: ({ nativeURL }: { nativeURL: string }) => Promise.resolve(disk.get(nativeURL)!.size),
  readFileEntry: ({ nativeURL }: { nativeURL: string }) => Promise.resolve(disk.get(nativeURL)!.text),
  removeFile: (path: string) => (disk.delete(path) ? Promise.resolve() : Promise.reject({ code: 1 })),
};

describe('A file on the phone', () => {
  let proxy: FileProxy;
  const plan = (more: Partial<File> = {}) => new File({ id: 12, file_name: 'Plan Süd.pdf', file_size: 1000, ...more });
  // The blank and the ü of the name each become one underscore.
  const place = 'file:///data/filecache/12-Plan_S_d.pdf';
  const check = (file: File) => TestBed.inject(FileStorageBroker).checkIfFilesExist([file]);
  const started = (count: number) => vi.waitFor(() => expect(Transfer.all).toHaveLength(count));

  beforeEach(() => {
    disk.clear();
    Transfer.all.length = 0;
    vi.stubGlobal('FileTransfer', Transfer);
    TestBed.configureTestingModule({ providers: [...testStorage(), { provide: FileSystem, useValue: files }] });
    // In a browser the check would return the list untouched, without setting inCache.
    Object.assign(TestBed.inject(Platform), { isBrowser: false });
    TestBed.inject(TokenSessionStorage).setToken('secret');
    proxy = TestBed.inject(FileProxy);
  });

  afterEach(() => vi.unstubAllGlobals());

  it('is loaded once for everybody who asks, and no check of another list takes its half', async () => {
    const [here, there] = [plan(), plan()];
    const paths = Promise.all([proxy.getPath(here), proxy.getPath(there)]);
    await started(1);
    // Less than half is written: 453 / 1000 * 100 gives the text '45.3'.
    disk.set(place, { size: 453, text: '' });
    Transfer.all[0].onprogress!({ loaded: 453 });
    // This third object did not ask for the file. The check finds the running download by its path
    // and hands over the same progress.
    const listed = plan();
    await check(listed);
    expect([here, there, listed].map(({ download }) => download)).toEqual(
      Array(3).fill({ progress: '45.3', size: 453 }),
    );
    expect(disk.has(place)).toBe(true);

    Transfer.all[0].end(1000);
    expect(await paths).toEqual([place, place]);
    // The download has left the map by now, so this check compares the sizes, and 1000 equals
    // 1000.
    await check(listed);
    expect([here, there, listed].map(({ inCache }) => inCache)).toEqual([true, true, true]);
    expect(await proxy.getPath(listed)).toBe(place);
    expect(Transfer.all).toHaveLength(1);
  });

  it('whose download broke off is loaded again, and its half is not taken for the whole', async () => {
    const file = plan();
    const path = proxy.getPath(file).catch(() => 'broken off');
    await started(1);
    disk.set(place, { size: 453, text: '' });
    Transfer.all[0].breakOff();
    expect(await path).toBe('broken off');
    // No download runs now, and 453 bytes are not the expected 1000, so a half that still lies
    // there is removed.
    await check(file);
    expect([file.inCache, file.download, disk.size]).toEqual([false, undefined, 0]);
    void proxy.getPath(file);
    await started(2);
    Transfer.all[1].end(1000);
    await vi.waitFor(() => expect(file.inCache).toBe(true));
  });

  it.each([
    ['the login page of a hotel', '<!DOCTYPE html><title>Welcome</title>'],
    ['a refusal of the server', '{"status":300,"error":{"msg":"NOT_ALLOWED"}}'],
  ])('is never %s', async (_what, text) => {
    // The texts have 37 and 44 characters, not the 1000 announced, so the proxy hands the copy to
    // refuseMessage.
    const path = proxy.getPath(plan());
    await started(1);
    Transfer.all[0].end(text.length, text);
    await expect(path).rejects.toBeInstanceOf(DownloadFailedException);
  });

  it('comes from where it lies, and only the server sees the token', async () => {
    const link = 'https://storage.example.com/plan?key=1';
    void proxy.getPath(plan());
    void proxy.getPath(plan({ id: 13, awsUrl: link }));
    // The memo comes before the link: this file is asked for at the server although it has an
    // awsUrl.
    void proxy.getPath(plan({ id: 14, awsUrl: link }), { id: 7 });
    await started(3);
    const asked = Transfer.all.map(({ url, headers }) => [url.replace(/^.*\/api\//, ''), headers]);
    const headers = { Authorization: 'secret' };
    expect(asked).toEqual([
      ['file/12', headers],
      [link, {}],
      ['memo/7/file/14', headers],
    ]);

    TestBed.inject(NetworkService).online = false;
    await expect(proxy.getPath(plan({ id: 15 }))).rejects.toBeInstanceOf(ConnectionFailedException);
  });
});

// The last ending decides the type, in capitals too, so 'backup.tar.gz' is a 'gz'. Dots stay,
// while slashes become underscores and leave one plain name.
it.each([
  ['Bericht März 2021.pdf', 'Bericht_M_rz_2021.pdf', 'pdf'],
  ['Photo.JPG', 'Photo.JPG', 'image'],
  ['../../backup.tar.gz', '.._.._backup.tar.gz', 'gz'],
  ['notes.', 'notes.', ''],
  ['clip.wma', 'clip.wma', 'video'],
])('The file name "%s" becomes safe, and tells what the file is', (given, file_name, type) => {
  expect(new File({ file_name: given })).toMatchObject({ file_name, type });
});
