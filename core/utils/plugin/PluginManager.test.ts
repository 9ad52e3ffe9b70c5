/*
 * Pins down how a wrapper finds a facility on `window`, calls its members and turns their
 * callbacks into promises. A small example, `LampPlugin`, takes the place of the real wrappers,
 * and each test decides what lamp the page offers and when. The tests cover loading, late arrival,
 * absence, missing members, silence and time limits, with fake timers instead of real waiting.
 */
import { Injectable, NgZone } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NotFound } from 'core/utils/errors/$error';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { NO_LIMIT, PluginDeclaration, PluginManager } from 'core/utils/plugin/PluginManager';
import { LOG } from 'core/utils/tokens/LOG';

/**
 * The members differ in shape on purpose. `shine` and `blink` end with their callbacks, which
 * suits `ask`; `dim` takes them first and needs `askBy`; `colours` is no function at all.
 */
interface Lamp {
  colours: { RED: number };
  watch(callback: (isOn: boolean) => void): void;
  shine(seconds: number, success: (answer: string) => void, failure: (error: unknown) => void): void;
  blink(success: () => void, failure: (error: unknown) => void): void;
  dim(success: () => void, failure: (error: unknown) => void, percent: number): void;
}

/**
 * The constructor of `LampPlugin` reads this at injection, so a test has to make its changes
 * before it calls `wrap`.
 */
let declaration: PluginDeclaration<Lamp>;

@Injectable({ providedIn: 'root' })
class LampPlugin extends PluginManager<Lamp> {
  constructor() {
    super(declaration);
  }

  shine(seconds: number): Promise<string> {
    return this.ask('shine', seconds);
  }

  blink(): Promise<void> {
    return this.ask('blink');
  }

  dim(percent: number): Promise<void> {
    return this.askBy('dim', (member, ok, err) => member(ok, err, percent));
  }
}

describe('A wrapper of a facility of the phone', () => {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
  const page = window as unknown as { cordova?: unknown; plugins?: { lamp?: Partial<Lamp> } };
  // It has neither `blink` nor `dim`, and the test of a missing operation relies on that.
  const lamp: Partial<Lamp> = {
    colours: { RED: 1 },
    watch: (callback) => callback(true),
    shine(seconds, success) {
      // `this === lamp` is true only if the member is called on its facility and not as a detached
      // function.
      success(`${seconds} s, ${this === lamp}`);
    },
  };

  beforeEach(() => {
    vi.clearAllMocks();
    vi.useFakeTimers();
    declaration = { PLUGIN_PATH: 'plugins.lamp', PLUGIN_NAME: 'Lamp' };
    page.cordova = {};
    TestBed.configureTestingModule({ providers: [{ provide: LOG, useValue: log }] });
  });

  afterEach(() => {
    vi.useRealTimers();
    delete page.cordova;
    delete page.plugins;
  });

  function wrap(): LampPlugin {
    const plugin = TestBed.inject(LampPlugin);
    // `Platform` listens from its construction on, so the event must follow the injection or it
    // would be missed.
    document.dispatchEvent(new Event('deviceready'));
    return plugin;
  }

  it('calls the facility with its own arguments and answers with what that reports', async () => {
    page.plugins = { lamp };
    const plugin = wrap();
    expect(plugin.isInstalled()).toBe(true);
    await expect(plugin.shine(3)).resolves.toBe('3 s, true');
    // A path may lead deeper than one member, and a value that is no function comes back as it is.
    expect(plugin.ex('colours.RED')).toBe(1);
    expect(log.info).toHaveBeenCalledWith('Plugin loaded: Lamp');
  });

  it('brings the calls of the phone into the zone that refreshes the screens', () => {
    page.plugins = { lamp };
    const plugin = wrap();
    const seen: boolean[] = [];
    // The call starts outside the zone, so `true` can come only from the wrapper, which brings the
    // callback inside.
    TestBed.inject(NgZone).runOutsideAngular(() => plugin.ex('watch')(() => seen.push(NgZone.isInAngularZone())));
    expect(seen).toEqual([true]);
  });

  it('takes a facility that shows up late, within two seconds', async () => {
    const plugin = wrap();
    const loaded = plugin.onLoad();
    await vi.advanceTimersByTimeAsync(1500);
    expect(plugin.isInstalled()).toBe(false);
    page.plugins = { lamp };
    // That makes 1700 ms in all, still within the two seconds; the 200 ms leave time for another
    // look at the page.
    await vi.advanceTimersByTimeAsync(200);
    await expect(loaded).resolves.toBeUndefined();
  });

  it('gives up on one that never comes, and fails or does nothing from then on', async () => {
    const plugin = wrap();
    // The expectation is attached before the clock moves, so the rejection finds a handler as soon
    // as it comes.
    const loaded = expect(plugin.onLoad()).rejects.toBe('Timeout');
    await vi.advanceTimersByTimeAsync(2200);
    await loaded;
    // A lamp that turns up after the limit is not picked up any more, and no second warning
    // follows.
    page.plugins = { lamp };
    await vi.advanceTimersByTimeAsync(5000);
    expect(log.warn.mock.calls).toEqual([['Plugin failed: Lamp']]);
    await expect(plugin.shine(3)).rejects.toBeInstanceOf(NotFound);
    // Where `ask` rejects, `ex` gives a function that does nothing, so its callers need no check
    // of their own.
    expect(plugin.ex('watch')(vi.fn())).toBeUndefined();
  });

  it('treats an operation that an older phone lacks as missing, and says so', async () => {
    page.plugins = { lamp };
    const plugin = wrap();
    expect(plugin.isMissing('blink')).toBe(true);
    await expect(plugin.blink()).rejects.toBeInstanceOf(NotFound);
    // `isMissing` and the call itself both meet the gap, yet it is logged once.
    expect(log.warn.mock.calls).toEqual([['Plugin method not found: plugins.lamp.blink']]);
  });

  it('fails when the phone does not answer: after 5 s, or as late as the member may take', async () => {
    const silence = () => undefined;
    page.plugins = { lamp: { shine: silence, blink: silence, dim: silence } };
    // `blink` is not listed and therefore gets the usual 5 s.
    declaration.limitsMs = { dim: 40_000, shine: NO_LIMIT };
    const plugin = wrap();
    const ended: string[] = [];
    const note = (name: string, call: Promise<unknown>) =>
      call.catch((error: unknown) => ended.push(`${name} ${String(error === NO_ANSWER)}`));
    // Each of the two unanswered calls fails, but together they leave a single warning in the log.
    for (let time = 0; time < 2; time++) void note('blink', plugin.blink());
    void note('dim', plugin.dim(50));
    void note('shine', plugin.shine(3));
    await vi.advanceTimersByTimeAsync(5000);
    expect(ended).toEqual(['blink true', 'blink true']);
    // An hour is far beyond the 40 s of `dim`. `shine` with `NO_LIMIT` is still pending even then
    // and never appears in `ended`.
    await vi.advanceTimersByTimeAsync(3_600_000);
    expect(ended.slice(2)).toEqual(['dim true']);
    expect(log.warn.mock.calls).toEqual([['Lamp: no answer to blink'], ['Lamp: no answer to dim']]);
  });

  it('has more patience with a member whose answer came late, but not with one that may never take so long', async () => {
    // Longer than the usual 5 s and the 3 s declared for `blink`, so in the first round both calls
    // fail before their answers arrive.
    const tookMs = 7000;
    page.plugins = {
      lamp: {
        shine: (_seconds, success) => setTimeout(() => success('on'), tookMs),
        blink: (success) => setTimeout(success, tookMs),
      },
    };
    declaration.limitsMs = { blink: 3000 };
    const plugin = wrap();
    const outcomes = async () => {
      const failed = (error: unknown) => error;
      const calls = Promise.all([plugin.shine(3).catch(failed), plugin.blink().catch(failed)]);
      // The clock goes right up to the late answers, so the wrapper has received them before the
      // second round begins.
      await vi.advanceTimersByTimeAsync(tookMs);
      return calls;
    };
    expect(await outcomes()).toEqual([NO_ANSWER, NO_ANSWER]);
    // The answer after 7 s has extended the wait for `shine`, which has no declared limit. For
    // `blink` the declared 3 s still hold.
    expect(await outcomes()).toEqual(['on', NO_ANSWER]);
  });

  it.each([
    ['an Android facility on an iPhone', { androidOnly: true }, 'iPhone', true],
    ['an iPhone facility on Android', { iosOnly: true }, 'Linux; Android 14', true],
    ['any facility in a desktop browser', {}, 'Linux', false],
  ])('leaves %s alone, without a word', async (_case, platforms, userAgent, isPhone) => {
    // The platform reads the user agent when it is built, so the replacement has to be in place
    // before `wrap`.
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
    Object.assign(declaration, platforms);
    if (!isPhone) delete page.cordova;
    page.plugins = { lamp };
    const plugin = wrap();
    // Three seconds outlast the two-second search, so a warning about a failed load would have
    // been logged by now.
    await vi.advanceTimersByTimeAsync(3000);
    expect(plugin.isInstalled()).toBe(false);
    expect(log.info).not.toHaveBeenCalled();
    expect(log.warn).not.toHaveBeenCalled();
    vi.restoreAllMocks();
  });
});
