/*
 * Tests how the app learns where it runs and what depends on that: the order of start-up
 * callbacks, the pause and resume signals, and the device record. `window.cordova` decides between
 * phone and browser while `Platform` is being built, so phone tests set up their globals before
 * injecting it. They then dispatch the phone's signals by hand on the document.
 */
import { ErrorHandler, NgZone } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Device } from 'core/utils/platform/Device';
import { Config } from 'core/utils/config/Config';
import { DeviceConfigurator } from 'core/utils/platform/DeviceConfigurator';
import { Platform } from 'core/utils/platform/Platform';
import { VERSIONS } from 'core/utils/tokens/VERSIONS';

describe('The platform', () => {
  const errors = { handleError: vi.fn() };

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        { provide: ErrorHandler, useValue: errors },
        { provide: VERSIONS, useValue: { appVersion: '9.8.0', baseVersion: undefined } },
      ],
    });
  });
  afterEach(() => {
    // A bridge left behind would turn the browser of a later test into a phone.
    delete window.cordova;
    delete window.device;
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });

  const startPhone = (userAgent: string): Platform => {
    window.cordova = {};
    // The user agent is read once, during construction; a stub set after the injection would
    // change nothing.
    vi.stubGlobal('navigator', { userAgent });
    return TestBed.inject(Platform);
  };
  const fire = (event: string) => document.dispatchEvent(new Event(event));

  it('is a browser without the bridge, ready after the steps that start now', async () => {
    const platform = TestBed.inject(Platform);
    const order: string[] = [];
    platform.onReady(() => order.push('ready'));
    // Registered earlier, `ready` still comes second: a browser becomes ready in a microtask,
    // after the running code has ended.
    order.push('started');
    await platform.ready();
    expect(order).toEqual(['started', 'ready']);
    expect(platform).toMatchObject({
      isBrowser: true,
      isDevice: false,
      isAndroid: false,
      version: '7.0',
      majorVersion: 7,
    });
  });

  // A phone that does not match the Apple pattern counts as Android. The lower-case `macintosh`
  // shows that the match ignores case.
  it.each([
    ['Mozilla/5.0 (Linux; Android 14)', false],
    ['Mozilla/5.0 (macintosh; Intel)', true],
    ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_0)', true],
  ])('knows the phone by %s', (userAgent, isIOS) => {
    expect(startPhone(userAgent)).toMatchObject({ isDevice: true, isBrowser: false, isIOS, isAndroid: !isIOS });
  });

  it('runs what waits for the phone in order, inside the zone, also after a failure', async () => {
    const platform = startPhone('Android');
    const order: unknown[] = [];
    platform.onReady(() => {
      // The error is caught and goes to the `ErrorHandler`, so the next callback still gets its
      // turn.
      throw new Error('broken feature');
    });
    platform.onReady(() => order.push(platform.majorVersion, NgZone.isInAngularZone()));
    expect(platform.version).toBeUndefined();
    // The version is read when `deviceready` arrives, not before; `14.1` then gives 14 as the
    // major version.
    window.device = { version: '14.1' };
    fire('deviceready');
    // The event has been handled synchronously, so the platform is ready already and this callback
    // runs on the spot.
    platform.onReady(() => order.push('at once'));
    await platform.ready();
    expect(order).toEqual([14, true, 'at once']);
    expect(errors.handleError).toHaveBeenCalledOnce();
  });

  it('tells of pause and resume until nobody listens', () => {
    const platform = startPhone('Android');
    const events: string[] = [];
    const stop = platform.onPause(() => events.push('pause'));
    platform.onResume(() => events.push('resume'));
    fire('pause');
    fire('resume');
    stop();
    // This second pause finds no listener any more, hence a single `pause` in the list.
    fire('pause');
    expect(events).toEqual(['pause', 'resume']);
  });

  describe('fills the device record', () => {
    const mock = () => TestBed.inject(Config).stage.dev.mock.device;

    it('from the phone, with the name under which its model is sold', async () => {
      vi.useFakeTimers();
      startPhone('iPhone');
      window.device = { platform: 'iOS', model: 'iPhone14,5', manufacturer: 'Apple', uuid: 'abc', version: '17.1' };
      // On a phone developer values count only with `overwriteOnDevice`, so the uuid of the phone
      // has to win.
      mock().uuid = 'ignored';
      TestBed.inject(DeviceConfigurator).populate();
      // `appVersion` is there to be taken, while the wait for `baseVersion` runs out. That failure
      // is swallowed and `base` stays undefined.
      await vi.advanceTimersByTimeAsync(11_000);
      expect(Device).toMatchObject({ model: 'iPhone 13', manufacturer: 'Apple', uuid: 'abc' });
      expect(Device.installedVersion).toMatchObject({ platform: '17.1', js: '9.8.0', base: undefined });
    });

    it('from developer values in the browser', () => {
      // The first run has no developer uuid and falls back to the fixed one; the second fills the
      // same record again and replaces it.
      TestBed.inject(DeviceConfigurator).populate();
      expect(Device.uuid).toBe('Browser-UUID');
      window.device = { manufacturer: 'Apple' };
      // The mocked model names no manufacturer, which must wipe the `Apple` set just above.
      Object.assign(mock(), { model: 'Test phone', uuid: 'mine', imei: '' });
      TestBed.inject(DeviceConfigurator).populate();
      expect(Device).toMatchObject({ model: 'Test phone', manufacturer: undefined, uuid: 'mine', imei: undefined });
    });
  });
});
