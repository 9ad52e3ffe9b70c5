import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import type { HookName } from 'core/utils/Hook';
import { ReloadService } from 'core/utils/ReloadService';
import { Log } from 'core/utils/log/Log';
import { Model } from 'core/utils/model/Model';
import { registerModels } from 'core/utils/model/modelRegistry';
import { Screens } from 'core/utils/navigation/Screens';
import { State, StateName } from 'core/utils/navigation/State';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { PopupService } from 'core/utils/popup/PopupService';
import { ProtectedStorage } from 'core/utils/storage/ProtectedStorage';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { Session } from 'core/utils/storage/session/Session';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { StateParams } from 'core/utils/storage/session/StateParams';
import { testStorage } from 'core/utils/storage/testing/storage';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';
import { OPEN_WORK } from 'core/utils/tokens/OPEN_WORK';
import { SCREENS } from 'core/utils/tokens/SCREENS';

@Component({ template: '' })
class Page {}

class User extends Model {
  id?: number = undefined;

  constructor(parameters?: Partial<User>, serialized?: boolean) {
    super(SerializerMapping.User);
    this.construct(parameters, serialized);
  }
}

const MINUTE = 60_000;
const ago = (ms: number) => new Date(Date.now() - ms).toISOString();

describe('the start after the app was killed', () => {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn(), file: { quiet: vi.fn(), info: vi.fn() } };
  const reload = vi.fn();
  const keepWork = vi.fn();
  let loader: SessionLoader;
  let hooks: HookService;
  let announced: [HookName, unknown][];

  const slices = (screen: StateName = 'ZONES') => ({
    user: new User({ id: 7 }),
    device: { id: 1 },
    state: {
      START: new StateParams({ name: 'START', timestamp: ago(2 * MINUTE) }),
      [screen]: new StateParams({ name: screen, params: { filter: 'gate' }, timestamp: ago(MINUTE) }),
    },
  });

  const store = async (pool: Record<string, unknown>, times: Record<string, string> = {}) => {
    const serializer = TestBed.inject(SessionSerializer);
    for (const [slice, value] of Object.entries(pool)) await serializer.save(slice, value);
    await TestBed.inject(ProtectedStorage).write('token', 'Basic x');
    TestBed.inject(SessionLoader)['times'].set({ change: ago(MINUTE), ...times });
  };

  const arriveAtLogin = () => TestBed.inject(Screens).go(State.LOGIN);
  const screen = () => TestBed.inject(Screens).current?.name;
  const rows = () => TestBed.inject(SessionIndexedStorage).getSize();
  let ended: Promise<void>;
  const settled = () => ended;

  beforeEach(() => {
    vi.clearAllMocks();
    localStorage.clear();
    registerModels({ User, StateParams });
    TestBed.configureTestingModule({
      providers: [
        ...testStorage({ log }),
        { provide: Log, useValue: log },
        { provide: SCREENS, useExisting: Screens },
        { provide: CURRENT_ZONE, useValue: { getCurrent: () => null } },
        { provide: OPEN_WORK, useValue: { keep: keepWork } },
        { provide: ReloadService, useValue: { reload } },
      ],
    });
    const all = Object.keys(State).map((name) => [name, { component: Page }]);
    TestBed.inject(Screens).register(Object.fromEntries(all) as Record<StateName, { component: typeof Page }>);
    loader = TestBed.inject(SessionLoader);
    hooks = TestBed.inject(HookService);
    announced = [];
    for (const hook of ['RESET_APP', 'TASK_SCHEDULE_UPDATE', 'LOGIN_VALID', 'LOGIN_COMPLETE'] as const) {
      hooks.register(hook, (argument) => void announced.push([hook, argument]));
    }
  });

  it('leads back to the same user on the same screen, once the login screen has reset the app', async () => {
    await store(slices());
    ended = loader.load();
    await rows();
    expect(loader.checking).toBe(true);
    expect(announced).toEqual([]);

    await arriveAtLogin();
    await settled();
    expect(screen()).toBe('ZONES');
    expect(TestBed.inject(Screens).params).toMatchObject({ filter: 'gate' });
    expect(TestBed.inject(Session).get()).toMatchObject({ user: { id: 7 }, token: { key: 'Basic x' } });
    expect(announced).toEqual([
      ['RESET_APP', undefined],
      ['TASK_SCHEDULE_UPDATE', undefined],
      ['LOGIN_VALID', undefined],
      ['LOGIN_COMPLETE', { sessionRestored: true }],
    ]);
    expect(reload).not.toHaveBeenCalled();
  });

  it.each([
    ['the last change was more than 3 hours ago', { change: ago(181 * MINUTE) }, false],
    ['the last change was nearly 3 hours ago', { change: ago(179 * MINUTE) }, true],
    ['an alarm was raised within the last hour', { lock: ago(59 * MINUTE) }, false],
    ['an alarm was raised before that', { lock: ago(61 * MINUTE) }, true],
    ['the clock was set back after an alarm', { lock: ago(-5 * MINUTE) }, false],
    ['the app died while the session was being removed', { leftover: ago(MINUTE) }, false],
    ['the phone may still have the token of the user before', { oldToken: ago(MINUTE) }, false],
  ])('decides rightly when %s', async (_when, times, isRestored) => {
    await store(slices(), times);
    ended = loader.load();
    await arriveAtLogin();
    await settled();
    expect(screen()).toBe(isRestored ? 'ZONES' : 'LOGIN');
    if (isRestored) return expect(keepWork).not.toHaveBeenCalled();
    await vi.waitFor(async () => expect(await rows()).toBe(0));
    const [session, changedAt] = keepWork.mock.calls[0] as [{ user: object }, number];
    expect(session.user).toMatchObject({ id: 7 });
    expect(session.user).not.toBeInstanceOf(User);
    expect(Math.abs(changedAt - Date.parse('change' in times ? times.change : ago(MINUTE)))).toBeLessThan(MINUTE);
  });

  it.each([
    ['lately', ago(MINUTE), true],
    ['more than 3 hours ago', ago(181 * MINUTE), false],
    ['nobody knows when', undefined, false],
  ])('asks the session itself for its age when the record is gone: used %s', async (_when, timestamp, isRestored) => {
    const state = { ZONES: new StateParams({ name: 'ZONES' }) };
    state.ZONES.timestamp = timestamp!;
    await store({ ...slices(), state });
    localStorage.clear();
    ended = loader.load();
    await arriveAtLogin();
    await settled();
    expect(screen()).toBe(isRestored ? 'ZONES' : 'LOGIN');
  });

  it.each(['CHANGE_PASSWORD', 'ALARM_CHECK'] as const)(
    'puts nobody on duty who has got no further than %s',
    async (name) => {
      await store(slices(name));
      ended = loader.load();
      await arriveAtLogin();
      await settled();
      expect(screen()).toBe(name);
      expect(announced.map(([hook]) => hook)).toEqual(['RESET_APP', 'TASK_SCHEDULE_UPDATE', 'LOGIN_VALID']);
    },
  );

  it('restores nothing when the rows of one user could not make room for the next', async () => {
    await store(slices());
    vi.spyOn(TestBed.inject(SessionIndexedStorage), 'truncate').mockRejectedValueOnce(new Error('disk is full'));
    loader.startAnew();
    await vi.waitFor(() => expect(log.warn).toHaveBeenCalledWith('Old session not cleared', expect.anything()));
    await TestBed.inject(ProtectedStorage).write('token', 'Basic of the next');
    loader['overtaken'] = false; // the app was killed
    ended = loader.load();
    await arriveAtLogin();
    await settled();
    expect(screen()).toBe('LOGIN');
    await vi.waitFor(async () => expect(await rows()).toBe(0));
    expect(keepWork).not.toHaveBeenCalled(); // whose work it is nobody knows
  });

  it('leaves what a user was writing on the phone until it can be read, or somebody logs in', async () => {
    await store(slices(), { change: ago(181 * MINUTE) });
    const reading = vi.spyOn(TestBed.inject(SessionIndexedStorage), 'getAll').mockRejectedValue(NO_ANSWER);
    ended = loader.load();
    await arriveAtLogin();
    await settled();
    expect([(await rows()) > 2, keepWork.mock.calls]).toEqual([true, []]);

    reading.mockRestore();
    loader.startAnew();
    await vi.waitFor(async () => expect(await rows()).toBe(0));
    expect(keepWork).toHaveBeenCalledOnce();
  });

  it('stores the next user without a row of the one before, also when the phone leaves their removal undone', async () => {
    await store(slices());
    const removal = vi.spyOn(TestBed.inject(SessionIndexedStorage), 'truncate');
    let giveUp!: (reason: string) => void;
    removal.mockReturnValueOnce(new Promise((_, reject) => (giveUp = reject)));
    loader.startAnew();
    const user = new User({ id: 8 });
    TestBed.inject(Session).set({ user });
    void TestBed.inject(SessionSerializer)
      .save('user', user)
      .catch(() => undefined);
    loader['times'].saveSessionChangedTime();
    const times = () => Object.keys(loader['times'].get() ?? {});
    expect(times()).toEqual(['leftover', 'oldToken']); // were the app killed now, nobody would be restored

    loader['times'].lockSession();
    giveUp(NO_ANSWER);
    await vi.waitFor(async () =>
      expect(await TestBed.inject(SessionSerializer).read()).toEqual({
        user: expect.objectContaining({ id: 8 }) as User,
      }),
    );
    expect(times()).toEqual(['lock']);
  });

  it('restores nobody who has logged out on a full phone', async () => {
    await store(slices());
    ended = loader.load();
    await arriveAtLogin();
    await settled();
    vi.spyOn(TestBed.inject(SessionIndexedStorage), 'truncate').mockRejectedValueOnce(new Error('disk is full'));
    await arriveAtLogin();
    hooks.execute('LOGOUT');
    await vi.waitFor(() => expect(log.warn).toHaveBeenCalledWith('Old session not cleared', expect.anything()));
    announced = [];
    await loader.load(); // the app was killed
    expect(announced).toEqual([]);
  });

  it('goes on when the record of the times is damaged', async () => {
    await store(slices());
    localStorage.setItem('qlm_session_loader', '[{');
    ended = loader.load();
    await arriveAtLogin();
    await settled();
    expect(screen()).toBe('ZONES');
  });

  it.each([
    ['state missing', 'HELP', {}],
    ['user missing', 'ZONES', { user: {} }],
    ['zone missing', 'ZONE_MEMOS', {}],
    ['tour missing', 'ZONE_TOUR', { zone: { id: 3 } }],
  ] as const)('ends at the login screen with nothing left: %s', async (failure, name, other) => {
    await store({ ...slices(name), ...other });
    ended = loader.load();
    await arriveAtLogin();
    await settled();
    expect(log.warn).toHaveBeenCalledWith('Could not load session', expect.objectContaining({ message: failure }));
    expect(screen()).toBe('LOGIN');
    expect(TestBed.inject(Session).get()).toEqual({});
    await vi.waitFor(async () => expect(await rows()).toBe(0));
  });

  it('clears the session and starts again when a handler fails after the screen was entered', async () => {
    await store(slices());
    hooks.register('LOGIN_VALID', () => {
      throw new Error('broken');
    });
    ended = loader.load();
    await arriveAtLogin();
    await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
    expect(screen()).toBe('LOGIN');
    expect(await TestBed.inject(SessionSerializer).hasSession()).toBe(false);
  });

  describe('soon after the last restore', () => {
    const popup = () =>
      vi.waitFor(() => {
        const [question] = TestBed.inject(PopupService).open;
        expect(question).toBeDefined();
        return question;
      });

    beforeEach(async () => {
      await store(slices(), { reload: ago(4 * MINUTE) });
      ended = loader.load();
      await arriveAtLogin();
    });

    it.each([
      [true, 'ZONES'],
      [false, 'LOGIN'],
    ])('asks the user, who answers %s', async (answer, expected) => {
      (await popup()).close(answer);
      await vi.waitFor(() => expect(TestBed.inject(PopupService).open).toEqual([]));
      await settled();
      await vi.waitFor(() => expect(screen()).toBe(expected));
    });

    it('gives way to a login that starts meanwhile', async () => {
      await popup();
      loader.startAnew();
      const newUser = TestBed.inject(SessionSerializer).save('user', new User({ id: 8 }));
      expect(TestBed.inject(PopupService).open).toEqual([]);
      await newUser;
      await settled();
      expect(await TestBed.inject(SessionSerializer).load()).toEqual({
        user: expect.objectContaining({ id: 8 }) as User,
      });
      expect(screen()).toBe('LOGIN');
      expect(reload).not.toHaveBeenCalled();
      expect(keepWork.mock.calls).toEqual([[expect.objectContaining({ device: { id: 1 } }), expect.any(Number)]]);
    });
  });
});
