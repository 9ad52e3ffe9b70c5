import { Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { FullStorage } from 'core/utils/storage/FullStorage';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';
import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';
import { testStorage } from 'core/utils/storage/testing/storage';
import { FULL_STORAGE } from 'core/utils/tokens/FULL_STORAGE';

class AppRecord extends LocalStorageApp {
  constructor(name: string) {
    super(name);
  }
}

class UserRecord extends LocalStorageUser {
  constructor(name: string) {
    super(name);
  }
}

describe('a record in the local storage', () => {
  let user: { id: number } | null;
  const restart = vi.fn();

  @Injectable()
  class TestedFullStorage extends FullStorage {
    protected override restart = restart;
  }

  beforeEach(() => {
    user = { id: 7 };
    TestBed.configureTestingModule({
      providers: [...testStorage({ user: () => user }), { provide: FULL_STORAGE, useClass: TestedFullStorage }],
    });
  });

  afterEach(() => {
    vi.restoreAllMocks();
    restart.mockReset();
    localStorage.clear();
  });

  it('keeps values at paths inside it', () => {
    const record = new AppRecord('debug.params');
    expect(record.get('config.api')).toBeUndefined();
    record.unset('config');
    expect(localStorage).toHaveLength(0);

    record.set('http://x', 'config.api');
    record.set('first', 'list.0');
    expect(new AppRecord('debug').get()).toEqual({ params: { config: { api: 'http://x' }, list: { 0: 'first' } } });
    record.set(null, 'config');
    expect(record.get()).toEqual({ config: null, list: { 0: 'first' } });
    record.unset('config');
    record.unset('list');
    expect(new AppRecord('debug').get()).toEqual({ params: {} });
  });

  it('keeps references, and goes with its value', () => {
    const record = new AppRecord('theme');
    const value: Record<string, unknown> = { name: 'dark' };
    value['self'] = value;
    record.set(value);
    const read = record.get<typeof value>();
    expect(read!['self']).toBe(read);
    record.set(null);
    expect(localStorage).toHaveLength(0);
  });

  it.each(['[{', 'null', '{}', ''])('counts as missing when its text "%s" is damaged, and begins anew', (damaged) => {
    localStorage.setItem('qlm_theme', damaged);
    const record = new AppRecord('theme');
    expect(record.get()).toBeUndefined();
    localStorage.setItem('qlm_theme', damaged);
    record.set('dark', 'name');
    expect(record.get()).toEqual({ name: 'dark' });
  });

  it('belongs to whoever is logged in', () => {
    const theme = new UserRecord('theme');
    theme.set('dark');
    user = { id: 8 };
    expect(theme.get()).toBeUndefined();
    user = null;
    expect(() => theme.get()).toThrow('No namespace given!');
    user = { id: 7 };
    expect(theme.get()).toBe('dark');
  });

  describe('when the storage is full', () => {
    const refuse = (refusedKey: string) => {
      const setItem = Storage.prototype.setItem;
      vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
        if (key === refusedKey && this.length > 3) throw new Error('Setting the value exceeded the quota.');
        setItem.call(this, key, text);
      });
    };
    const fill = () => {
      new AppRecord('theme').set('dark');
      new AppRecord('scans').set(['first']);
      new AppRecord('timeclock').set(true);
      new UserRecord('counter').set(12);
    };

    it('everything goes but what nobody else has, and the app starts again', () => {
      fill();
      refuse('qlm_scans');
      new AppRecord('scans').set(['first', 'second']);
      expect(new AppRecord('scans').get()).toEqual(['first', 'second']);
      expect(new AppRecord('timeclock').get()).toBe(true);
      expect(new UserRecord('counter').get()).toBe(12);
      expect(localStorage).toHaveLength(3);
      expect(restart).toHaveBeenCalledOnce();
    });

    it('nothing goes while an alarm runs', () => {
      fill();
      refuse('qlm_language');
      const hooks = TestBed.inject(HookService);
      TestBed.inject(FULL_STORAGE);
      hooks.execute(hooks.HOOK.ALARM);
      new AppRecord('language').set('GERMAN');
      expect(localStorage).toHaveLength(4);
      expect(restart).not.toHaveBeenCalled();

      hooks.execute(hooks.HOOK.ALARM_RESET);
      new AppRecord('language').set('GERMAN');
      expect(localStorage).toHaveLength(3);
      expect(restart).toHaveBeenCalledOnce();
    });
  });
});
