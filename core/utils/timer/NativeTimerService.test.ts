/*
 * Runs the heartbeat and the named timeouts against a fake phone timer and a fake clock, in the
 * phone and the browser case and with each fault of the phone. A test calls `start` first, which
 * sets up the globals, the services and the listener that fills `ticks`. The heartbeat itself
 * begins only with RESET_APP or a direct `init`. Time moves only when a test advances it, so the
 * expected counts follow from the delays in the service and the plugin.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { NativeTimerService, restartHeartbeatOnReset } from 'core/utils/timer/NativeTimerService';
import { PhoneTimer } from 'core/utils/timer/PhoneTimer';
import { TimerService } from 'core/utils/timer/TimerService';

type Fault = 'refuses to start' | 'never answers' | 'cannot stop';

/** The phone's timers, with the faults that phones have. */
class FakeTimer implements PhoneTimer {
  /**
   * Static because the plugin creates the instances itself, and a test can reach them only through
   * this set.
   */
  static running = new Set<FakeTimer>();
  /**
   * Read at the moment of a call, so a test may set it after `start` and still affect the next
   * timer.
   */
  static fault?: Fault;
  onTick?: (count: number) => void;
  onStop?: () => void;
  onError?: (error: unknown) => void;
  private handle?: ReturnType<typeof setTimeout>;
  private count = 0;

  start(delayMs: number, intervalMs: number, success: () => void, failure: (error: unknown) => void): void {
    // Calls neither function, so the plugin waits until its own limit of 5000 ms ends the call.
    if (FakeTimer.fault === 'never answers') return;
    if (FakeTimer.fault === 'refuses to start') return failure('Refused');
    FakeTimer.running.add(this);
    const tick = () => {
      // Sets the next tick before calling back, so that a stop from within the callback clears the
      // new handle.
      this.handle = setTimeout(tick, intervalMs);
      this.onTick?.(++this.count);
    };
    this.handle = setTimeout(tick, delayMs);
    success();
  }

  stop(success: () => void, failure: (error: unknown) => void): void {
    // The timer stays in `running` and ticks on, which lets a test check that such ticks are
    // ignored.
    if (FakeTimer.fault === 'cannot stop') return failure('Cannot stop');
    this.die();
    success();
  }

  /**
   * Ends without a word to `onError`, so that only the silence of the heartbeat can give it away.
   */
  die(): void {
    clearTimeout(this.handle);
    FakeTimer.running.delete(this);
  }

  break(): void {
    this.die();
    this.onError?.('Broken');
  }
}

const page = window as unknown as { cordova?: unknown; nativeTimer?: unknown };
const log = {
  debug: vi.fn(),
  info: vi.fn(),
  warn: vi.fn(),
  error: vi.fn(),
  file: { info: vi.fn(), bulk: vi.fn(), quiet: vi.fn() },
};
let hooks: HookService;
let timers: NativeTimerService;
let ticks: unknown[];

function start(isPhone: boolean): void {
  if (isPhone) {
    page.cordova = {};
    page.nativeTimer = FakeTimer;
  }
  TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: log }] });
  timers = TestBed.inject(NativeTimerService);
  hooks = TestBed.inject(HookService);
  // Comes after the services are created, so that a listener added on their creation can hear it.
  document.dispatchEvent(new Event('deviceready'));
  hooks.register('TICK', (count) => ticks.push(count));
  // Only registers the restart; nothing beats until a test executes RESET_APP.
  restartHeartbeatOnReset();
}

/**
 * The async variant lets promises settle between timers. The plugin queues its calls to the phone
 * as promises, which a synchronous advance would leave pending.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
  ticks = [];
  // Static fields outlive a test, so a fault or a running timer would otherwise leak into the next
  // one.
  FakeTimer.fault = undefined;
  FakeTimer.running.clear();
});

afterEach(() => {
  vi.useRealTimers();
  delete page.cordova;
  delete page.nativeTimer;
});

describe('The heartbeat', () => {
  it('beats every second and counts on when the app is reset', async () => {
    start(true);
    hooks.execute('RESET_APP');
    await pass(3050);
    // The phone ticks 100, 1100 and 2100 ms after the reset, and the next tick at 3100 falls
    // outside the 3050. After the second reset only those at 100 and 1100 fit into 2050 ms, and
    // the service numbers them 3 and 4.
    expect(ticks).toEqual([0, 1, 2]);
    hooks.execute('RESET_APP');
    await pass(2050);
    expect(ticks).toEqual([0, 1, 2, 3, 4]);
  });

  it.each([true, false])('beats once a second after two quick resets (phone: %s)', async (isPhone) => {
    start(isPhone);
    hooks.execute('RESET_APP');
    hooks.execute('RESET_APP');
    await pass(10_050);
    // On the phone these are the ticks from 100 to 9100 ms, in the browser those from 1000 to 10
    // 000 ms. A heartbeat left over from the first reset would double the number.
    expect(ticks).toHaveLength(10);
    expect(FakeTimer.running.size).toBe(isPhone ? 1 : 0);
  });

  it("is the phone's own also when the first screen is there before the phone is ready", async () => {
    // Set by hand because `start(false)` sets neither global: the app is on a phone whose timer
    // class is not there yet.
    page.cordova = {};
    start(false);
    hooks.execute('RESET_APP');
    await pass(1500);
    page.nativeTimer = FakeTimer;
    await pass(3000);
    expect(FakeTimer.running.size).toBe(1);
    expect(ticks.length).toBeGreaterThanOrEqual(2);
  });

  it.each<Fault>(['refuses to start', 'never answers'])('comes from the page when the phone %s', async (fault) => {
    start(true);
    FakeTimer.fault = fault;
    hooks.execute('RESET_APP');
    await pass(10_000);
    // When the phone never answers, the page's checks at 1000 and 2000 ms still lie within the
    // 2500 ms of allowed silence. It beats from 3000 to 10 000 ms, which makes 8 ticks. A refusal
    // hands over sooner.
    expect(ticks.length).toBeGreaterThanOrEqual(7);
    expect(log.warn).toHaveBeenCalled();
  });

  it.each(['break', 'die'] as const)('goes on from the page when that of the phone does %s', async (end) => {
    start(true);
    hooks.execute('RESET_APP');
    await pass(5000);
    const before = ticks.length;
    for (const timer of FakeTimer.running) timer[end]();
    await pass(10_000);
    // The phone was last heard at 4100 ms. The check at 6000 finds 1900 ms of silence and waits,
    // the one at 7000 finds 2900 and takes over, which gives 9 ticks up to 15 000 ms.
    expect(ticks.length - before).toBeGreaterThanOrEqual(7);
    // Each number equals its index: the change of source neither skips nor repeats a count,
    // because the service counts and not the phone.
    expect(ticks).toEqual(ticks.map((_tick, index) => index));
  });
});

describe('A timeout', () => {
  const alarm = vi.fn();

  it.each<[string, boolean, Fault | undefined]>([
    ['by the phone', true, undefined],
    ['although the phone refuses to start its timer', true, 'refuses to start'],
    ['although the phone never answers', true, 'never answers'],
    ['in a browser', false, undefined],
  ])('runs once and never early, %s', async (_case, isPhone, fault) => {
    start(isPhone);
    FakeTimer.fault = fault;
    // Not a whole number of seconds on purpose: the countdown is rounded to 60 s, and a callback
    // tied to it would come 400 ms early.
    void timers.timeout(alarm, 60_400, 'alarm');
    await pass(60_399);
    expect(alarm).not.toHaveBeenCalled();
    await pass(1);
    expect(alarm).toHaveBeenCalledTimes(1);
    // The phone's timer repeats every second until it is stopped, so a missing guard would show
    // here as further calls.
    await pass(120_000);
    expect(alarm).toHaveBeenCalledTimes(1);
  });

  it('runs on time when the timer of the phone breaks on the way', async () => {
    start(true);
    await timers.timeout(alarm, 60_000, 'alarm');
    await pass(20_000);
    for (const timer of FakeTimer.running) timer.break();
    // Adds up to 59 999 ms, one short of the due time. From the break on, only the page's own
    // timer is left to keep it.
    await pass(39_999);
    expect(alarm).not.toHaveBeenCalled();
    await pass(60_000);
    expect(alarm).toHaveBeenCalledTimes(1);
    expect(log.error).toHaveBeenCalledWith('TimerPlugin', 'Broken');
  });

  it('is not early when the clock of the phone is set, nor when it is weeks away', async () => {
    start(false);
    // 2 592 000 000 ms is more than the 2 147 483 647 that `setTimeout` can wait for, so OneShot
    // has to wait in two steps.
    const weeks = 30 * 24 * 3_600_000;
    void timers.timeout(alarm, weeks, 'roster');
    await pass(1000);
    // Moves the wall clock 60 days ahead. The due time is measured with `performance.now()`, which
    // this does not move.
    vi.setSystemTime(Date.now() + 2 * weeks);
    await pass(10_000);
    expect(alarm).not.toHaveBeenCalled();
    await pass(weeks);
    expect(alarm).toHaveBeenCalledTimes(1);
  });

  it.each([true, false])('can be set again under its name by its own callback (phone: %s)', async (isPhone) => {
    start(isPhone);
    const ping = vi.fn(() => void timers.timeout(ping, 5000, 'ping'));
    void timers.timeout(ping, 5000, 'ping');
    await pass(20_050);
    // Runs at 5000, 10 000, 15 000 and 20 000 ms. The last run has set a fifth timeout, hence the
    // one phone timer still running.
    expect(ping).toHaveBeenCalledTimes(4);
    expect(FakeTimer.running.size).toBe(isPhone ? 1 : 0);
  });

  it('gives way to a later one of the same name, also in the moment of the change', async () => {
    start(true);
    const first = vi.fn();
    await timers.timeout(first, 1000, 'alarm');
    await pass(999);
    // Made 1 ms before the first is due and not awaited, so that the old due time passes right
    // after the exchange. The new one is due at 1999 ms.
    const second = timers.timeout(alarm, 1000, 'alarm');
    await pass(999);
    expect((await second).details.state).toBe('started');
    expect(first).not.toHaveBeenCalled();
    await pass(1);
    expect(alarm).toHaveBeenCalledTimes(1);
  });

  it.each<Fault | undefined>([undefined, 'cannot stop', 'refuses to start'])(
    'never runs once it is cancelled or the app is reset (the phone: %s)',
    async (fault) => {
      start(true);
      FakeTimer.fault = fault;
      const timer = await timers.timeout(alarm, 1000, 'alarm');
      await timer.cancel();
      expect(timer.details.state).toBe('expired');
      // Not awaited, so the cancel comes while the start is still queued for the phone.
      void timers.timeout(alarm, 1000, 'cancelled at once');
      await timers.cancel('cancelled at once');
      await timers.timeout(alarm, 1000, 'reset');
      hooks.execute('RESET_APP');
      await timers.cancel('unknown');
      await pass(5000);
      expect(alarm).not.toHaveBeenCalled();
      expect(TestBed.inject(TimerService).getTimers()).toEqual([]);
    },
  );

  it('can be taken back at once, whatever the phone is doing', async () => {
    start(true);
    await timers.timeout(alarm, 1000, 'alarm');
    await pass(10);
    expect(FakeTimer.running.size).toBe(1);
    void timers.timeout(alarm, 1000, 'alarm');
    // The replacement has not reached the phone yet. The removal takes the running timer at once
    // and, when its turn in the queue comes, also the one started in between.
    void timers.cancel('alarm');
    await pass(10);
    expect(FakeTimer.running.size).toBe(0);

    FakeTimer.fault = 'never answers';
    // Blocks the plugin's queue, so the next timeout must resolve and be cancellable without any
    // answer from the phone.
    void timers.timeout(alarm, 60_000, 'hangs');
    const waiting = await timers.timeout(alarm, 1000, 'alarm');
    expect(waiting.details.state).toBe('started');
    await waiting.cancel();
    // Stays below the 60 000 ms of 'hangs', which has the same callback and would spoil the check
    // once due.
    await pass(30_000);
    expect(alarm).not.toHaveBeenCalled();
  });

  it('without a duration runs before its promise resolves, and shows no countdown', async () => {
    start(false);
    const { details } = await timers.timeout(alarm, 0, 'now');
    // No time has been advanced: the timeout checks whether it is due just before its promise
    // resolves.
    expect(alarm).toHaveBeenCalledTimes(1);
    expect(details.state).toBe('expired');
    expect(TestBed.inject(TimerService).getTimers()).toEqual([]);
  });

  it('shows its rest in whole seconds and is logged when asked', async () => {
    start(true);
    vi.setSystemTime(new Date(2026, 4, 1, 22, 15, 0));
    const [short, long] = await Promise.all([
      timers.timeout(alarm, 1400, 'short', { log: { bulk: true } }),
      timers.timeout(alarm, 90_500, 'long', { log: {} }),
    ]);
    // Rounded to the nearest second: 1400 ms gives 1 and 90 500 ms gives 91. The log line below
    // uses the same 91 s, so 22:15:00 becomes 22:16:31.
    expect([short.details.end.sec, long.details.end.sec]).toEqual([1, 91]);
    expect(log.file.bulk).toHaveBeenCalledWith('Timer', 'short');
    expect(log.file.info).toHaveBeenCalledWith('NT - 22:16:31 | 1 minute, 31 seconds | long');
  });

  it('needs a name', () => {
    start(false);
    // Thrown at the call itself and not as a rejected promise, hence the wrapping function.
    expect(() => timers.timeout(alarm, 1000, '')).toThrow('Timer name is required');
  });

  it('a timeout without call-backs of its own disturbs no other countdown, and leaves none behind', async () => {
    start(true);
    await timers.init();
    const warn = vi.fn();
    const customCallbacks = { ends: { in: { 3: warn } } };
    // The explicit `undefined` is passed on to TimerConfig, which puts an empty object in its
    // place.
    void timers.timeout(() => undefined, 2000, 'plain', { customCallbacks: undefined });
    void timers.timeout(() => undefined, 5000, 'with a warning', { customCallbacks });
    await vi.advanceTimersByTimeAsync(4000);
    expect(warn).toHaveBeenCalledOnce();
    await vi.advanceTimersByTimeAsync(1000);
    // At 5000 ms the timeout removes its countdown itself; the phone's next heartbeat would only
    // come at 5100.
    expect(TestBed.inject(TimerService).getTimers()).toEqual([]);
  });
});
