import { TestBed } from '@angular/core/testing';
import { Config } from 'core/utils/config/Config';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { SessionLoaderStorage } from 'core/utils/storage/session/SessionLoaderStorage';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';

type Callback = (answer?: unknown) => void;

describe('the session token', () => {
  let kept: Map<string, string>;
  /** Switches the phone's answers off. */
  let isSilent: boolean;
  let answersAfterMs: number;

  class SecureStorage {
    constructor(ok: Callback) {
      setTimeout(ok);
    }
    set(ok: Callback, _err: Callback, key: string, value: string): void {
      this.answer(() => ok(kept.set(key, value)));
    }
    get(ok: Callback, err: Callback, key: string): void {
      this.answer(() => (kept.has(key) ? ok(kept.get(key)) : err(new Error('not found'))));
    }
    remove(ok: Callback, _err: Callback, key: string): void {
      this.answer(() => ok(kept.delete(key)));
    }
    private answer(answer: () => void): void {
      if (!isSilent) setTimeout(answer, answersAfterMs);
    }
  }

  const warn = vi.fn();
  const log = { debug: vi.fn(), info: vi.fn(), warn, error: vi.fn(), file: { info: vi.fn() } };

  const start = () => {
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({ providers: testStorage({ log }) });
    const token = TestBed.inject(TokenSessionStorage);
    document.dispatchEvent(new Event('deviceready'));
    return token;
  };

  beforeEach(() => {
    kept = new Map();
    isSilent = false;
    answersAfterMs = 0;
    warn.mockReset();
    window.cordova = { plugins: { SecureStorage } };
  });

  afterEach(() => {
    vi.useRealTimers();
    delete window.cordova;
  });

  it('is there at once, survives a restart in protected storage, and lies nowhere else', async () => {
    const token = start();
    expect(token.getToken()).toBeUndefined();
    token.setToken('first');
    token.setToken('Basic secret');
    expect(token.getToken()).toBe('Basic secret');
    await vi.waitFor(() => expect([...kept.values()]).toEqual(['Basic secret']));

    expect((await start().restore())?.key).toBe('Basic secret');
    delete window.cordova;
    start();
    expect(await TestBed.inject(SessionIndexedStorage).getSize()).toBe(0);
    expect(JSON.stringify({ ...localStorage })).not.toContain('secret');
  });

  it('is gone after the logout', async () => {
    const token = start();
    token.setToken('secret');
    await token.unset();
    expect(token.getToken()).toBeUndefined();
    expect(kept.size).toBe(0);
    expect(await start().restore()).toBeUndefined();
  });

  it('stays in memory when nothing is to be stored, or the phone has no protected storage', async () => {
    const token = start();
    TestBed.inject(Config).stage.session.persist = false;
    await token.set({ key: 'secret' });
    expect(token.getToken()).toBe('secret');
    expect(kept.size).toBe(0);

    class WithoutScreenLock {
      constructor(_ok: Callback, err: Callback) {
        setTimeout(() => err(new Error('Device is not secure')));
      }
    }
    window.cordova = { plugins: { SecureStorage: WithoutScreenLock } };
    const unprotected = start();
    await unprotected.set({ key: 'first secret' });
    await unprotected.set({ key: 'secret' });
    expect(unprotected.getToken()).toBe('secret');
    expect(warn.mock.calls).toEqual([['Protected storage does not keep token']]);
  });

  it('of one user is known to be on the phone until that of the next one is, also when the phone falls silent', async () => {
    const token = start();
    const hasOldToken = () => TestBed.inject(SessionLoaderStorage).hasOldToken();
    token.setToken('of the first');
    await vi.waitFor(() => expect(kept.size).toBe(1));
    vi.useFakeTimers();
    isSilent = true;
    void token.forget();
    token.setToken('of the next');
    await vi.advanceTimersByTimeAsync(10_000);
    expect([...kept.values(), hasOldToken()]).toEqual(['of the first', true]);

    isSilent = false;
    token.setToken('renewed');
    await vi.advanceTimersByTimeAsync(10);
    expect([...kept.values(), hasOldToken()]).toEqual(['renewed', false]);
  });

  it('is known to be on a slow phone once that has told of the newest one, and survives a restart there', async () => {
    const token = start();
    const hasOldToken = () => TestBed.inject(SessionLoaderStorage).hasOldToken();
    vi.useFakeTimers();
    answersAfterMs = 4000;
    token.setToken('of the first');
    await vi.advanceTimersByTimeAsync(3500);
    void token.forget();
    await vi.advanceTimersByTimeAsync(1000);
    expect([...kept.values(), hasOldToken()]).toEqual(['of the first', true]);
    token.setToken('of the next');
    await vi.advanceTimersByTimeAsync(10_000);
    expect([...kept.values(), hasOldToken()]).toEqual(['of the next', false]);

    const restored = vi.fn();
    void start().restore().then(restored);
    await vi.advanceTimersByTimeAsync(5000);
    expect(restored).toHaveBeenCalledWith(expect.objectContaining({ key: 'of the next' }));
  });

  it('may still get there when a slow phone tells of an earlier removal', async () => {
    const token = start();
    await token.restore();
    vi.useFakeTimers();
    answersAfterMs = 4000;
    void token.forget();
    await vi.advanceTimersByTimeAsync(1);
    token.setToken('of the first');
    await vi.advanceTimersByTimeAsync(3500);
    void token.forget();
    await vi.advanceTimersByTimeAsync(1000);
    expect(TestBed.inject(SessionLoaderStorage).hasOldToken()).toBe(true);
  });

  it('counts as absent when the phone does not answer', async () => {
    isSilent = true;
    vi.useFakeTimers();
    const restored = vi.fn();
    void start().restore().then(restored);
    await vi.advanceTimersByTimeAsync(9900);
    expect(restored).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(200);
    expect(restored).toHaveBeenCalledWith(undefined);
  });
});
