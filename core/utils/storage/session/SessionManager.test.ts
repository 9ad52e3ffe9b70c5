import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { Config } from 'core/utils/config/Config';
import { FullStorage } from 'core/utils/storage/FullStorage';
import { Session } from 'core/utils/storage/session/Session';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { SessionManager } from 'core/utils/storage/session/SessionManager';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { testStorage } from 'core/utils/storage/testing/storage';
import { ToastService } from 'core/utils/toast/ToastService';
import { FULL_STORAGE } from 'core/utils/tokens/FULL_STORAGE';

class Slice extends SessionManager {
  constructor(name = 'key') {
    super(name);
  }
}

describe('a slice of the session', () => {
  let hooks: HookService;
  let slice: Slice;
  let changes: number;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [...testStorage(), { provide: FULL_STORAGE, useExisting: FullStorage }],
    });
    hooks = TestBed.inject(HookService);
    slice = new Slice();
    changes = 0;
    hooks.register(hooks.HOOK.SESSION_CHANGED, () => changes++);
  });

  const stored = async () => (await TestBed.inject(SessionSerializer).load())['key'];
  const rows = () => TestBed.inject(SessionIndexedStorage).getSize();

  it('has what was written at once, and has it stored when the promise resolves', async () => {
    const written = slice.set(['a'], 'zone.12');
    expect(slice.get()).toEqual({ zone: { 12: ['a'] } });
    expect(changes).toBe(1);
    await written;
    expect(await stored()).toEqual({ zone: { 12: ['a'] } });

    slice.get<Record<string, unknown>>('zone')!['13'] = ['b'];
    await slice.update('zone.13');
    await slice.unset('zone.12');
    expect(await stored()).toEqual({ zone: { 13: ['b'] } });
    await slice.unset();
    expect(await rows()).toBe(0);
  });

  it('refills the list that others hold, also with that very list', async () => {
    await slice.set([1, 2, 3]);
    const held = slice.get<number[]>()!;
    await slice.set([4, 5]);
    expect(slice.get()).toBe(held);
    expect(held).toEqual([4, 5]);
    await slice.set(held);
    expect(held).toEqual([4, 5]);
    await slice.set(held.slice(1));
    expect(held).toEqual([5]);
  });

  it.each(['in the configuration', 'for a large zone'])('stays in memory when storing is off %s', async (where) => {
    if (where === 'for a large zone') TestBed.inject(Session).canPersist = false;
    else TestBed.inject(Config).stage.session.persist = false;
    await slice.set({ a: 1 });
    await slice.update('a');
    await slice.unset('a');
    expect(slice.get()).toEqual({});
    expect(changes).toBe(0);
    expect(await rows()).toBe(0);
  });

  it('stores again after the logout of a user with a large zone', async () => {
    TestBed.inject(Session).canPersist = false;
    hooks.execute(hooks.HOOK.LOGOUT);
    await slice.set(1);
    expect(await stored()).toBe(1);
  });

  it('is empty after a reset of the app, and still stored', async () => {
    await slice.set(1);
    hooks.execute(hooks.HOOK.RESET_APP);
    expect(slice.get()).toBeUndefined();
    expect(await stored()).toBe(1);
  });

  it('tells the user when the phone is full, and brings all of it to the phone once there is room', async () => {
    const told = vi.spyOn(TestBed.inject(ToastService), 'showLongToast').mockReturnValue();
    const storage = TestBed.inject(SessionIndexedStorage);
    vi.spyOn(storage, 'addOrUpdateBatch').mockRejectedValue(new Error('database or disk is full'));
    await slice.set({ site: 11 });
    await slice.set('gate open', 'notes');
    await new Slice('screen').set('incident');
    expect(told.mock.calls).toEqual([['PHONE_STORAGE_FULL']]);
    expect(slice.get()).toEqual({ site: 11, notes: 'gate open' });

    vi.restoreAllMocks();
    slice.get<Record<string, unknown>>()!['amount'] = 2;
    await slice.update('amount');
    const all = await TestBed.inject(SessionSerializer).load();
    expect(all).toEqual({ key: { site: 11, notes: 'gate open', amount: 2 }, screen: 'incident' });
  });

  it('needs a name', async () => {
    await expect(new Slice('').set(1)).rejects.toThrow('No namespace given!');
  });
});
