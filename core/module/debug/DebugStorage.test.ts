import { TestBed } from '@angular/core/testing';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { Config } from 'core/utils/config/Config';
import { testStorage } from 'core/utils/storage/testing/storage';

describe('what a developer keeps on the device', () => {
  let storage: DebugStorage;

  beforeEach(() => {
    localStorage.clear();
    TestBed.configureTestingModule({ providers: testStorage() });
    storage = TestBed.inject(DebugStorage);
  });

  it('is the configuration, with the password in protected storage only', async () => {
    const user = { name: 'guard', pass: 'very secret' };
    await storage.setConfig({ debug: true, dev: { mock: { user } } });
    expect(storage.getConfig()).toEqual({ debug: true, dev: { mock: { user: { name: 'guard' } } } });
    expect(JSON.stringify({ ...localStorage })).not.toContain('secret');
    expect(user.pass).toBe('very secret');

    await storage.restorePassword();
    const { mock } = TestBed.inject(Config).stage.dev;
    expect(mock.user.pass).toBe('very secret');

    mock.user.pass = undefined;
    storage.unset();
    await storage.restorePassword();
    expect(mock.user.pass).toBeUndefined();
  });

  it('are the last 20 tags', () => {
    storage.setTags(Array.from({ length: 25 }, (_, id) => ({ id, name: '', classifier: '' })));
    expect(storage.getTags()!.map(({ id }) => id)).toEqual(Array.from({ length: 20 }, (_, index) => index + 5));
  });
});
