import { TestBed } from '@angular/core/testing';
import { createDebugObject } from 'core/module/debug/debugObject';
import { DebugRemoteLog } from 'core/module/debug/remote/DebugRemoteLog';
import { DebugRequestInjector } from 'core/module/debug/remote/DebugRequestInjector';
import { Config } from 'core/utils/config/Config';
import { Http } from 'core/utils/http/Http';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { service } from 'core/utils/service';
import { UpdateManager } from 'core/utils/update/UpdateManager';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

const SERVER = 'https://dev.example.org/';

describe("The developers' server", () => {
  const http = { post: vi.fn(), get: vi.fn() };
  const check = vi.fn();
  const originals = { ...console };

  beforeEach(() => {
    vi.resetAllMocks();
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        { provide: Http, useValue: http },
        { provide: UpdateManager, useValue: { check } },
      ],
    });
  });
  afterEach(() => {
    Object.assign(console, originals);
    delete (globalThis as { $debug?: unknown }).$debug;
    vi.useRealTimers();
    putPhoneAway();
  });

  function configure(types?: string[]): void {
    const { dev } = service(Config).stage;
    dev.http.url.injects = SERVER;
    dev.remoteLog = { enabled: true, types: types ?? dev.remoteLog.types };
  }

  describe('gets the lines of the console', () => {
    const sent = () => http.post.mock.calls.map(([, line]) => line as { type: string; message: string });

    it('of the chosen levels, without anything to log in with, and they still show on the phone', async () => {
      pickUpPhone('android');
      const shown = vi.fn();
      Object.assign(console, { warn: shown, info: shown });
      // The request itself is logged as well, at once and when the answer is there.
      http.post.mockImplementation(async () => {
        console.warn('Sending');
        await Promise.resolve();
        console.warn('Refused');
        throw new HTTPReject();
      });
      configure(['warn', 'error']);
      service(DebugRemoteLog).init();

      console.info('stays here');
      console.warn('GET https://me:pass@example.org/auth?tagId=04A2&x=1', { id: 7, password: 'pass', tagId: '04A2' });
      await vi.advanceTimersByTimeAsync(10);
      const message = 'GET https://example.org/auth?tagId=***&x=1\n{"id":7}';
      expect(http.post.mock.calls).toEqual([[`${SERVER}debug/log`, { type: 'warn', message }, { isAutomated: true }]]);
      expect(shown).toHaveBeenCalledTimes(4);

      console.error(null, 5, true);
      expect(sent().at(-1)).toEqual({ type: 'error', message: 'null\n5\ntrue' });

      const foreignWindow = Object.defineProperty({}, 'frames', {
        enumerable: true,
        get: () => {
          throw new Error('Blocked a frame from another origin');
        },
      });
      console.error('Frame', foreignWindow);
      expect(sent().at(-1)).toEqual({ type: 'error', message: 'Frame\n(not readable)' });
    });

    it('from phones only', () => {
      configure();
      service(DebugRemoteLog).init();
      expect(console.warn).toBe(originals.warn);
    });
  });

  describe('has commands', () => {
    const start = async (kind: 'phone' | 'browser' = 'phone') => {
      if (kind === 'phone') pickUpPhone('android', { device: { uuid: 'a b' } });
      configure();
      void service(DebugRequestInjector).init();
      await vi.advanceTimersByTimeAsync(1000);
      createDebugObject().inject = vi.fn();
    };
    const never = new Promise(() => undefined);

    it.each<[string, () => Promise<unknown>, pauseMs: number]>([
      ['a command', () => Promise.resolve({ data: { status: 100, result: 'update' } }), 0],
      ['a command that nobody knows', () => Promise.resolve({ data: { status: 100, result: 'dance' } }), 0],
      ['a request that was held for too long', () => Promise.reject(new HTTPReject({ timedOut: true })), 0],
      ['a lost connection', () => Promise.reject(new HTTPReject({ status: -1 })), 2000],
      ['the web page of a hotel', () => Promise.resolve({ data: '<html>' }), 2000],
    ])('and is asked again after %s', async (what, answer, pauseMs) => {
      http.get.mockImplementationOnce(answer).mockReturnValue(never);
      await start();
      await vi.advanceTimersByTimeAsync(200);
      expect(http.get.mock.calls[0]).toEqual([`${SERVER}debug/injects?id=a%20b`, { isAutomated: true }]);
      expect(http.get).toHaveBeenCalledTimes(pauseMs ? 1 : 2);
      await vi.advanceTimersByTimeAsync(pauseMs);
      expect(check).toHaveBeenCalledTimes(what === 'a command' ? 1 : 0);
      expect(http.get).toHaveBeenCalledTimes(2);
    });

    it('for phones only', async () => {
      await start('browser');
      await vi.advanceTimersByTimeAsync(20_000);
      expect(http.get).not.toHaveBeenCalled();
    });
  });
});
