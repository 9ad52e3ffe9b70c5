import { TestBed } from '@angular/core/testing';
import { Log } from 'core/utils/log/Log';
import { registerModels } from 'core/utils/model/modelRegistry';
import { Screens } from 'core/utils/navigation/Screens';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { StateParams } from 'core/utils/storage/session/StateParams';
import { StateParamsSessionStorage } from 'core/utils/storage/session/StateParamsSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';
import { SCREENS } from 'core/utils/tokens/SCREENS';

it('knows the screen that was entered last, although somebody has set the clock back', () => {
  TestBed.configureTestingModule({
    providers: [...testStorage(), { provide: SCREENS, useExisting: Screens }],
  });
  const screens = TestBed.inject(StateParamsSessionStorage);
  const timeOf = (name: string) => Date.parse(screens.get<StateParams>(name)!.timestamp);
  vi.useFakeTimers({ toFake: ['Date'] });
  try {
    screens.saveState('ALARM_CHECK');
    vi.setSystemTime(Date.now() - 3_600_000);
    screens.saveState('START');
  } finally {
    vi.useRealTimers();
  }
  expect(timeOf('START')).toBeGreaterThan(timeOf('ALARM_CHECK'));
});

it('keeps the parameters of a screen, but neither the password of the offline mode nor the ids of identity cards', async () => {
  registerModels({ StateParams });
  TestBed.configureTestingModule({
    providers: [
      ...testStorage(),
      { provide: Log, useValue: { warn: vi.fn() } },
      { provide: SCREENS, useExisting: Screens },
    ],
  });
  const screens = TestBed.inject(StateParamsSessionStorage);
  const params = { user: { username: 'guard', password: 'secret' }, tab: 1 };
  screens.saveState('OFFLINE_MODE', params);
  screens.saveState('ADMIN_USERS', { users: [{ id: 1, tagId: 'secret' }] });
  screens.saveState('ZONES', { tab: 2 });

  const rows = TestBed.inject(SessionIndexedStorage);
  await vi.waitFor(async () => expect(await rows.getSize()).toBe(4));
  expect(JSON.stringify(await rows.getAll())).not.toContain('secret');
  expect(screens.loadState('OFFLINE_MODE')?.params).toEqual({ tab: 1 });
  expect(screens.loadState('ZONES')?.params).toEqual({ tab: 2 });
  expect(params.user.password).toBe('secret');
});
