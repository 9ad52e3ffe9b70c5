/*
 * Checks the layers from which `Config` builds its stage: the defaults of `StageConfig`, over them
 * the values of `AppConfig`, and on top what `DEBUG_STORAGE` returns. The stage is built once per
 * `Config`, so a test sets `getConfig`, the address or the platform before it first calls `stage`.
 * The last two tests do without `Config` and look at `StageConfig` and `undeclaredKeys` directly.
 */
import { TestBed } from '@angular/core/testing';
import { AppConfig } from 'core/utils/config/AppConfig';
import { Config } from 'core/utils/config/Config';
import { StageConfig } from 'core/utils/config/StageConfig';
import { undeclaredKeys } from 'core/utils/config/undeclaredKeys';
import { Platform } from 'core/utils/platform/Platform';
import { DEBUG_STORAGE } from 'core/utils/tokens/DEBUG_STORAGE';
import { LOG } from 'core/utils/tokens/LOG';

describe('The configuration', () => {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
  const platform = { isDevice: false };
  // The provider calls it through an arrow function, so a test can still replace it after the
  // module is configured.
  let getConfig: () => unknown;

  beforeEach(() => {
    vi.clearAllMocks();
    platform.isDevice = false;
    getConfig = () => undefined;
    TestBed.configureTestingModule({
      providers: [
        { provide: LOG, useValue: log },
        { provide: Platform, useValue: platform },
        { provide: DEBUG_STORAGE, useValue: { getConfig: () => getConfig() } },
      ],
    });
  });
  afterEach(() => history.replaceState(null, '', '/'));

  const stage = () => TestBed.inject(Config).stage;

  // `watcher` is missing in `AppConfig` and must survive from the defaults, which shows that
  // nested records are merged and not replaced.
  it('lays the values of the build over the defaults', () => {
    expect(stage()).toMatchObject({ minBaseVersion: '9.8.0', httpTimeout: 90_000, debug: false });
    expect(stage().dev.enable).toEqual({ tagList: false, consoleLog: false, styleGuide: false, watcher: false });
    expect(stage().dev.changedOnLogin).toBeUndefined();
    // `Config` passes on a deep copy, so the defaults must not seep into the shared constant.
    expect(AppConfig.dev).not.toHaveProperty('disable');
  });

  // `[1000]` replaces the first of three timeouts and leaves the other two.
  it('merges what a developer stored, lists by position', () => {
    getConfig = () => ({ httpTieredTimeout: [1000], dev: { mock: { user: { name: 'berg' } } } });
    expect(stage().httpTieredTimeout).toEqual([1000, 60_000, 90_000]);
    expect(stage().dev).toMatchObject({
      changedOnLogin: true,
      mock: { user: { name: 'berg' } },
      teams: { enabled: true },
    });
  });

  // The shape is checked before anything is merged. That is why `resyncTime: 1`, fine in itself,
  // is dropped along with its damaged neighbour and stays at 5000.
  it.each([
    ['text', () => 'garbage'],
    ['a list', () => [1]],
    ['a record without the tree', () => ({ resyncTime: 1, dev: null })],
    ['a list in the wrong form', () => ({ resyncTime: 1, httpTieredTimeout: 5 })],
    [
      'an error',
      () => {
        throw new SyntaxError('Unexpected end');
      },
    ],
  ])('logs and ignores a damaged stored configuration: %s', (_kind, damaged) => {
    getConfig = damaged;
    expect(stage().dev.enable.consoleLog).toBe(false);
    expect(stage().resyncTime).toBe(5000);
    expect(stage().dev.changedOnLogin).toBeUndefined();
    expect(log.error).toHaveBeenCalledOnce();
  });

  // The getter stores the stage before it applies the overrides. Otherwise a log that reads the
  // configuration while reporting the damage would start building it again, without end.
  it('can be read by whatever logs while it is being built', () => {
    const read: unknown[] = [];
    log.error.mockImplementationOnce(() => read.push(stage().dev.enable.consoleLog));
    getConfig = () => 'garbage';
    expect(stage()).toBeInstanceOf(StageConfig);
    expect(read).toEqual([false]);
  });

  it('has values of its own for automated runs, in developer mode only', () => {
    history.replaceState(null, '', '/?automation=1');
    expect(stage().session.persist).toBe(true);
    // A new module is needed because the first `Config` keeps its stage. The stored `debug` opens
    // the way to the automation values, which then replace the whole stage, so the stored
    // `resyncTime` is lost.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [{ provide: DEBUG_STORAGE, useValue: { getConfig: () => ({ debug: true, resyncTime: 1 }) } }],
    });
    expect(stage()).toMatchObject({ api: 'http://127.0.0.1:1000/', resyncTime: 5000 });
    expect(stage().session).toEqual({ persist: false, safeguard: true });
  });

  // The replacement is tied to the start of the address, so the same host inside the query stays.
  it('reaches the machine of the developer from inside the emulator', () => {
    const api = 'http://127.0.0.1:8080/api/?next=http://127.0.0.1';
    expect(new StageConfig({ debug: true, api }).api).toBe(api);
    platform.isDevice = true;
    expect(new StageConfig({ debug: true, api }).api).toBe('http://10.0.2.2:8080/api/?next=http://127.0.0.1');
    expect(new StageConfig({ debug: false, api }).api).toBe(api);
  });

  it('knows every key of the build, and names those that it does not', () => {
    expect(undeclaredKeys(AppConfig, new StageConfig())).toEqual([]);
    // An unknown record is named itself and again with the keys below it.
    const typo = { debig: true, dev: { enable: { consoleLogs: true }, extra: { deep: 1 } } };
    expect(undeclaredKeys(typo, new StageConfig())).toEqual([
      'debig',
      'dev.enable.consoleLogs',
      'dev.extra',
      'dev.extra.deep',
    ]);
  });
});
