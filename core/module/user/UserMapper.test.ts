/*
 * Checks what UserMapper makes of a server record: rights, modules and the card id. The faked
 * DeviceDAO reads the settings at each call, so a test can take them away after beforeEach has set
 * them. The helper adds the id, and a test names only the fields that it is about.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { User } from 'core/module/user/User';
import { UserMapper } from 'core/module/user/UserMapper';
import { UserRecord } from 'core/module/user/UserRecord';
import { Config } from 'core/utils/config/Config';
import { service } from 'core/utils/service';

let settings: object | undefined;

const map = (record: Partial<UserRecord>) => service(UserMapper).map({ id: 7, ...record });

beforeEach(() => {
  settings = {};
  TestBed.configureTestingModule({ providers: [{ provide: DeviceDAO, useValue: { getSettings: () => settings } }] });
});

describe('A user from the server', () => {
  it('has exactly the rights that the server names', () => {
    const none = new User().permissions;
    // Without this check, a right that is true by default would slip through the comparison below.
    expect(Object.values(none!)).not.toContain(true);
    expect(map({ permissions: [] }).permissions).toEqual(none);
    expect(map({ permissions: ['app.keys', 'app.unknown'] }).permissions).toEqual({ ...none, keys: true });
  });

  it('has no rights at all on a phone without settings', () => {
    settings = undefined;
    // The list has to name a right: an empty one gives a full set of false even without settings.
    expect(map({ permissions: ['app.keys'] }).permissions).toBeUndefined();
  });

  it('has the modules of his company, unless a developer wants others', () => {
    const modules = { roster: { activated: true }, case_system: { activated: true } };
    expect(map({ modules: { roster: { activated: true } } }).modules).toEqual({ roster: true, cases: undefined });
    // False, not undefined: it must win over the activated module in the record.
    service(Config).stage.dev.mock.flags.casesModule = false;
    expect(map({ modules }).modules).toEqual({ roster: true, cases: false });
  });

  it('without an identity card has no card id', () => {
    expect(map({ authCardTagId: '' }).tagId).toBeUndefined();
    expect(map({ authCardTagId: '04A2' }).tagId).toBe('04A2');
  });
});
