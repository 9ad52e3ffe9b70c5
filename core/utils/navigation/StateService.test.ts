import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { UserCanceledException } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { ScreenParams, ScreenParts } from 'core/utils/navigation/ScreenState';
import { Screens } from 'core/utils/navigation/Screens';
import { State, StateName } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { restorableScreen } from 'core/utils/storage/session/restorableScreen';
import { Session } from 'core/utils/storage/session/Session';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { CURRENT_ZONE, CurrentZone } from 'core/utils/tokens/CURRENT_ZONE';
import { HOOKS } from 'core/utils/tokens/HOOKS';
import { LOG } from 'core/utils/tokens/LOG';
import { SCREENS } from 'core/utils/tokens/SCREENS';
import { SESSION } from 'core/utils/tokens/SESSION';

@Component({ template: '' })
class Page {}

describe('Moving between screens', () => {
  const log = { debug: vi.fn(), warn: vi.fn(), error: vi.fn(), file: { quiet: vi.fn(), info: vi.fn() } };
  let states: StateService;
  let screens: Screens;
  let zone: CurrentZone | null;
  let loaded: number;

  const savedScreens = () => Object.keys(TestBed.inject(Session).get()['state'] ?? {});
  const loadZones = (params: ScreenParams) => {
    params['zones'] ??= [`load ${++loaded}`];
  };

  beforeEach(async () => {
    vi.clearAllMocks();
    zone = null;
    loaded = 0;
    TestBed.configureTestingModule({
      providers: [
        { provide: Log, useValue: log },
        { provide: LOG, useValue: log },
        { provide: HOOKS, useExisting: HookService },
        { provide: SCREENS, useExisting: Screens },
        { provide: SESSION, useExisting: Session },
        { provide: CONFIG, useValue: { stage: { session: { persist: false } } } },
        { provide: CURRENT_ZONE, useValue: { getCurrent: () => zone, update: () => Promise.resolve() } },
      ],
    });
    screens = TestBed.inject(Screens);
    states = TestBed.inject(StateService);
    const all = Object.keys(State).map((name) => [name, { component: Page }]);
    screens.register(Object.fromEntries(all) as Record<StateName, ScreenParts>);
    screens.register({ ZONES: { component: Page, preload: loadZones } });
    await screens.go('LOGIN');
  });

  const enter = async (...names: StateName[]) => {
    for (const name of names) await states.go(name, {}, { fast: true });
  };

  it.each<[StateName, StateName]>([
    ['START', 'LOGIN'],
    ['CAMERA_SETTINGS', 'SETTINGS'],
    ['ZONE_TIME_TRACK', 'ZONE'],
    ['ZONE_TOUR_JOB_FORM', 'ZONE_TOUR_JOBS'],
    ['ADMIN_TOUR_POINT_CREATE', 'ADMIN_TOUR_POINT_GEOFENCE_CREATE'],
    ['ADMIN_TOUR_POINT_CREATE_FROM_TAG', 'ADMIN_TOUR'],
    ['ADMIN', 'START'],
  ])('leads back from %s to %s, whatever way the user came', async (from, to) => {
    await enter('HELP', from);
    await states.goBack({ fast: true });
    expect(states.getState()).toBe(to);
  });

  it('passes over one screen when asked to go two steps, and only then', async () => {
    await enter('ZONE_TOUR_JOB_FORM');
    await states.goBack({ steps: 2, fast: true });
    expect(states.getState()).toBe('ZONE_TOUR');
    await enter('ZONE_TOUR_JOB_FORM');
    await states.goBack({ steps: 3, fast: true });
    expect(states.getState()).toBe('ZONE_TOUR_JOBS');
  });

  it('takes one change every 300 ms, unless it is urgent', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    try {
      await states.go('START');
      vi.advanceTimersByTime(200);
      await expect(states.go('ZONES')).rejects.toBeUndefined();
      await states.go('ZONES', {}, { fast: true });
      vi.advanceTimersByTime(101);
      await states.go('SETTINGS');
      expect(states.getState()).toBe('SETTINGS');
    } finally {
      vi.useRealTimers();
    }
  });

  it('finds what the preload step had loaded when the user comes back', async () => {
    await enter('START', 'ZONES');
    zone = { id: 4 };
    await states.go('ZONE', { zoneId: 4 }, { fast: true });
    await enter('ZONE_MEMOS');
    expect(savedScreens()).toEqual(['START', 'ZONES', 'ZONE', 'ZONE_MEMOS']);

    await states.goBack({ fast: true });
    expect(states.getParams()).toMatchObject({ zoneId: 4 });
    await states.goBack({ fast: true });
    expect(states.getParams()).toEqual({ zones: ['load 1'] });
    expect(savedScreens()).toEqual(['START', 'ZONES']);
  });

  it('lets the parameters of the way back win over the saved ones, also later', async () => {
    await states.go('SHIFTS', { tab: 2 }, { fast: true });
    await enter('SHIFT');
    await states.goBack({ fast: true, params: { tab: 0 } });
    expect(states.getParams()).toEqual({ tab: 0 });
    await states.go('SHIFTS', null, { fast: true });
    expect(states.getParams()).toEqual({ tab: 0 });
  });

  it('keeps what a screen changes in its parameters, at every return', async () => {
    zone = { id: 4 };
    for (const [screen, below] of [
      ['SHIFTS', 'SHIFT'],
      ['ZONE', 'ZONE_MEMOS'],
    ] as const) {
      await enter(screen);
      for (const tab of [1, 2]) {
        states.getParams()['tab'] = tab;
        await enter(below);
        await states.goBack({ fast: true });
        expect(states.getParams()).toMatchObject({ tab });
      }
    }
  });

  it('forgets nothing when the second tap on the way over two screens is refused', async () => {
    await enter('ADMIN_TOURS');
    await states.go('ADMIN_TOUR', { id: 3 }, { fast: true });
    await enter('ADMIN_TOUR_POINT', 'ADMIN_TOUR_POINT_EDIT');
    const [first, second] = [states.goBack({ steps: 2 }), states.goBack({ steps: 2 })];
    await first;
    await expect(second).rejects.toBeUndefined();
    await expect(states.goBack({ steps: 2 })).rejects.toBeUndefined();
    expect(states.getParams()).toMatchObject({ id: 3 });
    expect(savedScreens()).toEqual(['ADMIN_TOURS', 'ADMIN_TOUR']);
  });

  it('leads a restored session to the screen that stayed when the next one could not be drawn', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    try {
      await enter('START');
      vi.advanceTimersByTime(10);
      const entered = firstValueFrom(screens.success);
      await enter('SETTINGS');
      vi.advanceTimersByTime(10);
      screens.undo(await entered, new Error('broken'));
      expect(states.getState()).toBe('START');
      const session = { device: {}, user: { id: 1 }, token: { key: 'k' } };
      expect(restorableScreen({ ...TestBed.inject(Session).get(), ...session })).toBe('START');
    } finally {
      vi.useRealTimers();
    }
  });

  it.each<{ way: StateName[]; back: StateName; why: string }>([
    { way: ['START', 'ZONE_JOBS'], back: 'ZONE', why: 'a tag has led past it' },
    { way: ['ZONES', 'ZONE', 'ZONE_CHECKPOINTS', 'ZONE'], back: 'ZONES', why: 'a tag has led to the next site' },
  ])('leads a restored session to $back after $way and one step back: $why', async ({ way, back }) => {
    zone = { id: 4 };
    await enter(...way);
    await states.goBack({ fast: true });
    const session = { device: {}, user: { id: 1 }, token: { key: 'k' }, zone };
    expect(restorableScreen({ ...TestBed.inject(Session).get(), ...session })).toBe(back);
  });

  it('keeps the screen and saves nothing when the preload step fails', async () => {
    await enter('START');
    for (const [failure, text] of [
      [new UserCanceledException(), 'User canceled state change'],
      ['no server', 'Preloader failed'],
    ] as const) {
      screens.register({ FILES: { component: Page, preload: () => Promise.reject(failure) } });
      await expect(states.go('FILES', {}, { fast: true })).rejects.toBe(failure);
      expect(log.warn).toHaveBeenLastCalledWith(text, expect.anything());
    }
    expect(states.getState()).toBe('START');
    expect(savedScreens()).toEqual(['START']);
  });

  it('gives way to a newer change while the older one is still loading', async () => {
    const failed = vi.fn();
    screens.error.subscribe(failed);
    let finish = () => {};
    screens.register({ FILES: { component: Page, preload: () => new Promise<void>((done) => (finish = done)) } });
    const slow = states.go('FILES', {}, { fast: true });
    await enter('SETTINGS');
    finish();
    await expect(slow).rejects.toThrow('overtaken');
    expect(states.getState()).toBe('SETTINGS');
    expect(failed).not.toHaveBeenCalled();
  });

  it('refuses a screen that does not exist', async () => {
    await enter('START');
    await expect(states.go('NOWHERE', {}, { fast: true })).rejects.toThrow('NOWHERE');
    expect(states.getState()).toBe('START');
  });

  it('resets the app whenever the login screen is reached', async () => {
    const reset = vi.fn();
    TestBed.inject(HookService).register('RESET_APP', reset);
    await enter('HELP');
    await states.goBack({ fast: true });
    expect(reset).toHaveBeenCalledOnce();
    expect(log.file.quiet).toHaveBeenLastCalledWith('State change: HELP -> LOGIN');
    expect(savedScreens()).toEqual([]);
    await states.goBack({ fast: true });
    expect(reset).toHaveBeenCalledOnce();
  });

  it('knows where in the tree a screen lies', () => {
    expect(states.isChildStateOf('ZONE', 'ZONE_TIME_TRACK')).toBe(true);
    expect(states.isChildStateOf('ZONE', 'ADMIN_BEACONS')).toBe(false);
    expect(states.isChildStateOf('anything', 'anything')).toBe(true);
    expect(['HELP_DIAGNOSIS', 'START', 'NOWHERE'].map((name) => states.isLoggedIn(name))).toEqual([false, true, true]);
    expect(['ZONE', 'ZONES', 'NOWHERE'].map((name) => states.canGoBack(name))).toEqual([false, true, true]);
  });
});
