import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { unzipSync, strFromU8 } from 'fflate';
import { Config } from 'core/utils/config/Config';
import { UserCanceledException } from 'core/utils/errors/$error';
import { FileSystem } from 'core/utils/files/FileSystem';
import { HookService } from 'core/utils/HookService';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Log } from 'core/utils/log/Log';
import { LogEntry } from 'core/utils/log/LogEntry';
import { LogErrorHandler } from 'core/utils/log/LogErrorHandler';
import { LogExport } from 'core/utils/log/LogExport';
import { startLogHousekeeping } from 'core/utils/log/LogHousekeeping';
import { LogIndexStorage, defineLogStore } from 'core/utils/log/LogIndexStorage';
import { Device } from 'core/utils/platform/Device';
import { testStorage } from 'core/utils/storage/testing/storage';
import { FEEDBACK } from 'core/utils/tokens/FEEDBACK';
import { LOG_EXPORT } from 'core/utils/tokens/LOG_EXPORT';
import { QueuedFiles } from 'core/utils/sync/QueuedFiles';
import { LOG_STORE } from 'core/utils/tokens/LOG_STORE';

const feedback = { sendStack: vi.fn() };
const animation = { showProgress: vi.fn() };
const store = () => TestBed.inject(LogIndexStorage);
const entries = async () => (await store().getAll()).map(({ log }) => log);

beforeEach(() => {
  vi.clearAllMocks();
  defineLogStore();
  TestBed.configureTestingModule({
    providers: [
      ...testStorage(),
      { provide: FEEDBACK, useValue: feedback },
      { provide: LOG_STORE, useExisting: LogIndexStorage },
      { provide: LOG_EXPORT, useExisting: LogExport },
      { provide: AnimationService, useValue: animation },
      { provide: AsyncActionLocker, useValue: {} },
      { provide: ErrorHandler, useClass: LogErrorHandler },
    ],
  });
});

describe('The log', () => {
  it('keeps warnings, errors and what is meant for the file, and nothing else', async () => {
    const log = TestBed.inject(Log);
    log.debug('debug');
    log.info('info');
    await log.warn('Low battery', { level: 7 });
    await log.warn(new Error('Fault'));
    await log.error('x'.repeat(400));
    await log.file.quiet('Click');
    await log.file.uncompressed('State', { name: 'start' });
    const [warning, fault, ...rest] = await entries();
    expect(warning).toBe('[W] Low battery: {"level":7}');
    expect(fault).toMatch(/^\[W\] Stack: {"msg":"Fault"/);
    expect(rest).toEqual([`[E] ${'x'.repeat(295)}[...]`, 'Click', 'State: {"name":"start"}']);
  });

  it('prints to the console only when that is switched on', () => {
    const print = vi.spyOn(console, 'info').mockReturnValue();
    const { enable } = TestBed.inject(Config).stage.dev;
    enable.consoleLog = false;
    TestBed.inject(Log).info('Hidden');
    enable.consoleLog = true;
    TestBed.inject(Log).info('Shown', 1);
    expect(print.mock.calls).toEqual([['Shown', 1]]);
    print.mockRestore();
  });

  it('reports an error with what happened before it, newest first', async () => {
    const log = TestBed.inject(Log);
    await log.file.quiet('Before');
    await new Promise((resolve) => setTimeout(resolve, 2));
    await log.error('Broken');
    expect(feedback.sendStack).toHaveBeenCalledTimes(1);
    expect(feedback.sendStack.mock.calls[0][0]).toMatch(/^\d\d \| [\d:.]{12} \| \[E\] Broken\n.* \| Before$/);
  });

  it('drops a flood, and reports an error also then', async () => {
    const log = TestBed.inject(Log);
    for (let i = 0; i < 50; i++) await log.file.quiet(`Entry ${i}`);
    await expect(log.warn('One too many')).rejects.toThrow('Cooldown active');
    await log.error('Broken', { id: 7 });
    expect(await entries()).toHaveLength(50);
    expect(feedback.sendStack).toHaveBeenCalledWith(expect.stringMatching(/^Broken\n{"id":7}\n\n.*Cooldown active/));
  });

  it('gathers what happens all the time into entries of a thousand characters', async () => {
    const { file } = TestBed.inject(Log);
    file.bulk('ping', 7);
    file.bulk('ping', 'a'.repeat(500));
    file.bulk('ping', 'b'.repeat(500));
    file.bulk('ping', 'next');
    await vi.waitFor(async () => expect(await entries()).toHaveLength(1));
    expect((await entries())[0]).toMatch(/^ping: \d\d:\d\d:\d\d=a{500}\|\d\d:\d\d:\d\d=b{500}$/);
  });

  it('hears of uncaught exceptions', async () => {
    TestBed.inject(ErrorHandler).handleError(new Error('Fault'));
    TestBed.inject(ErrorHandler).handleError(null);
    await vi.waitFor(async () => expect(await entries()).toHaveLength(1));
    expect((await entries())[0]).toMatch(/^\[E\] Uncaught exception: {"msg":"Fault"/);
  });

  it('writes together what comes together', async () => {
    const log = TestBed.inject(Log);
    const add = vi.spyOn(store(), 'addBatch');
    await Promise.all(['door', 'gate', 'yard'].map((line) => log.warn(line)));
    expect(add).toHaveBeenCalledOnce();
    expect(await entries()).toEqual(['[W] door', '[W] gate', '[W] yard']);
  });

  it('does not feed itself when its store is broken and says so', async () => {
    const log = TestBed.inject(Log);
    const add = vi.spyOn(store(), 'addBatch').mockImplementation(() => {
      void log.error('The store is broken');
      return Promise.reject(new Error('Disk full'));
    });
    await expect(log.warn('Any')).rejects.toThrow('Disk full');
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(add.mock.calls.length).toBeLessThanOrEqual(50);
  });

  it('does not feed itself either when its error reports fail', async () => {
    feedback.sendStack.mockImplementationOnce(() => {
      throw new Error('No reports');
    });
    await expect(TestBed.inject(Log).error('Broken')).resolves.toBeUndefined();
  });

  it('forgets old entries when the app comes back, at most every two minutes', async () => {
    const log = TestBed.inject(Log);
    startLogHousekeeping();
    const remove = vi.spyOn(store(), 'delete');
    await log.file.quiet('Old');
    TestBed.inject(Config).stage.cleanupLogAfterHours = 0;
    await new Promise((resolve) => setTimeout(resolve, 2));
    TestBed.inject(HookService).execute('APP_RESUMED');
    TestBed.inject(HookService).execute('APP_RESUMED');
    await vi.waitFor(async () => expect(await entries()).toEqual([]));
    expect(remove).toHaveBeenCalledTimes(1);
  });

  it('forgets old entries also on a phone on a wall, which nobody leaves and comes back to', async () => {
    vi.useFakeTimers({ toFake: ['setInterval', 'Date'] });
    try {
      startLogHousekeeping();
      await TestBed.inject(Log).file.quiet('Old');
      vi.advanceTimersByTime(121 * 60 * 60 * 1000);
      await vi.waitFor(async () => expect(await entries()).toEqual([]));
    } finally {
      vi.useRealTimers();
    }
  });
});

describe('The export of the log', () => {
  const files = new Map<string, Blob>();
  const directory = 'file:///data/';
  const nameOf = (url: string) => url.replace(directory, '');

  /** The phone's files, as far as an export needs them. */
  const phoneFiles = {
    getStandardDirectory: () => directory,
    listFiles: () => Promise.resolve([...files.keys()].map((name) => ({ name, nativeURL: directory + name }))),
    removeFile: (url: string) => Promise.resolve(files.delete(nameOf(url))),
    touch: (nativeURL: string) => Promise.resolve({ nativeURL }),
    write: ({ nativeURL }: { nativeURL: string }, content: Blob) =>
      Promise.resolve(files.set(nameOf(nativeURL), content)),
  };

  beforeEach(() => {
    files.clear();
    TestBed.overrideProvider(FileSystem, { useValue: phoneFiles });
  });

  it('packs every entry, oldest first, and removes only archives that nobody waits for', async () => {
    const archiveOf = (daysAgo: number) => {
      const date = new Date(Date.now() - daysAgo * 24 * 60 * 60 * 1000).toISOString().slice(0, 10);
      return `Feedback__${Device.uuid}__${date}__12-00-00.zip`;
    };
    for (const days of [2, 23, 40]) files.set(archiveOf(days), new Blob());
    await TestBed.inject(QueuedFiles).keep('feedback', directory + archiveOf(40)); // its guard was away
    files.set('photo.jpg', new Blob());
    const { file } = TestBed.inject(Log);
    const count = 501;
    const timestamp = (i: number) => new Date(2026, 0, 1, 0, 0, 0, i).toISOString();
    await store().addBatch(
      Array.from({ length: count }, (_, i) => new LogEntry({ timestamp: timestamp(i), log: `Entry ${i}` })),
    );
    file.bulk('ping', 'pong');

    const url = await TestBed.inject(Log).zipLog();
    const name = nameOf(url);
    expect([...files.keys()]).toEqual([archiveOf(2), archiveOf(40), 'photo.jpg', name]);
    expect(name).toMatch(/^Feedback__.*__\d{4}-\d\d-\d\d__\d\d-\d\d-\d\d\.zip$/);
    const archive = unzipSync(new Uint8Array(await files.get(name)!.arrayBuffer()));
    const lines = strFromU8(Object.values(archive)[0]).split('\n');
    expect(lines).toHaveLength(count + 1);
    expect(lines[500]).toBe('01 | 00:00:00.500 | Entry 500');
    expect(lines[501]).toMatch(/ping: .*=pong$/);
    expect(animation.showProgress).toHaveBeenLastCalledWith({ localeTitle: 'CREATE_FEEDBACK', done: 502, total: 502 });
  });

  it('ends when the user stops it, also while the phone does not answer', async () => {
    const load = (zip: (canceller: Promise<void>) => Promise<string>) => zip(Promise.resolve());
    TestBed.overrideProvider(AsyncActionLocker, { useValue: { load } });
    vi.spyOn(store(), 'getSize').mockReturnValue(new Promise(() => undefined));
    await expect(TestBed.inject(Log).zipLogAnimated()).rejects.toBeInstanceOf(UserCanceledException);
  });

  it('fails when there is nothing to pack', async () => {
    await expect(TestBed.inject(Log).zipLog()).rejects.toThrow();
  });
});
