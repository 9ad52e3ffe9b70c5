import { TestBed } from '@angular/core/testing';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { startDebugMode } from 'core/module/debug/DebugService';
import { debugObject } from 'core/module/debug/debugObject';
import { DeviceSessionStorage } from 'core/module/device/DeviceSessionStorage';
import { DeviceSettings } from 'core/module/device/DeviceSettings';
import { HeaderService } from 'core/module/header/HeaderService';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { registerModels } from 'core/utils/model/modelRegistry';
import { ReloadService } from 'core/utils/ReloadService';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { DEBUG_STORAGE } from 'core/utils/tokens/DEBUG_STORAGE';
import { DEVELOPER_SERVICES } from 'core/utils/tokens/DEVELOPER_SERVICES';

const PRODUCTION = 'https://api.example.org/app/';
const DEVELOPMENT = 'https://test.example.org/app/';

describe('The developer tools', () => {
  const reload = vi.fn();

  beforeAll(() => registerModels({ DeviceSettings }));
  beforeEach(() => {
    vi.useFakeTimers();
    reload.mockClear();
    localStorage.clear();
    delete (globalThis as { $debug?: unknown }).$debug;
    TestBed.configureTestingModule({
      providers: [
        ...testStorage(),
        { provide: DEBUG_STORAGE, useExisting: DebugStorage },
        { provide: DEVELOPER_SERVICES, useValue: {} },
        { provide: ReloadService, useValue: { reload } },
      ],
    });
  });
  afterEach(() => vi.useRealTimers());

  function start(api = PRODUCTION): void {
    Object.assign(service(Config).stage, { api, productionHost: 'api.example.org' });
    startDebugMode();
  }

  async function login(isAdmin?: boolean): Promise<void> {
    if (isAdmin !== undefined) void service(DeviceSessionStorage).set(new DeviceSettings({ isAdmin }));
    service(HookService).execute('LOGIN_COMPLETE');
    await vi.advanceTimersByTimeAsync(1999);
  }

  const entries = () => service(HeaderService).entries.map(({ label }) => label);

  it('come with an admin device, once, and go with the next device that is none', async () => {
    start();
    await login();
    await login(false);
    expect(entries()).toEqual([]);
    expect(debugObject()).toBeUndefined();

    await login(true);
    await login(true);
    expect(service(Config).stage.debug).toBe(true);
    expect(entries()).toEqual(['Debug']);
    expect(debugObject()).toHaveProperty('inject');

    await login(false);
    expect(service(Config).stage.debug).toBe(false);
  });

  it('that somebody stored on the device are removed when it is no admin device', async () => {
    await service(DebugStorage).setConfig({ debug: true });
    start();
    expect(entries()).toEqual(['Debug']);
    await login(false);
    expect(service(Config).stage.debug).toBe(false);
    expect(service(DebugStorage).getConfig()).toBeUndefined();
    expect(reload).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(reload).toHaveBeenCalledExactlyOnceWith('NOT_AN_ADMIN_ANYMORE');
  });

  it.each([
    ['on a development server', DEVELOPMENT, true],
    ['in a development build', PRODUCTION, undefined],
  ])('stay %s', async (_where, api, changedOnLogin) => {
    const { stage } = service(Config);
    stage.debug = true;
    stage.dev.changedOnLogin = changedOnLogin;
    start(api);
    await login(false);
    await vi.advanceTimersByTimeAsync(1000);
    expect(stage.debug).toBe(true);
    expect(reload).not.toHaveBeenCalled();
  });
});
