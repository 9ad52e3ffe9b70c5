/*
 * Sets up the app without a page, a fake phone and a real development server in one process, so
 * that tests can play a lone worker's shift. `useLoneWorker` registers the hooks of the test
 * runner: one app and one server for a file, and a login and a logout around each test. Phone and
 * server go by the same fast clock, while requests travel over the real network layer. The helpers
 * act as the guard, the server or the system, and read the state from the shared `phone`, `server`
 * and `network`.
 */
import { clock } from 'phone/testing/clock';
import { awake } from 'phone/bridge/page';
import { Injector, NgZone, ɵINJECTOR_SCOPE, ɵNoopNgZone } from '@angular/core';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { startAlarms } from 'core/module/alarm/AlarmManager';
import { AlarmPhone } from 'core/module/alarm/testing/AlarmPhone';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { startServerEvents } from 'core/module/notifications/serverNotices';
import { User } from 'core/module/user/User';
import { UserSessionStorage } from 'core/module/user/UserSessionStorage';
import { registerDataClasses } from 'core/start/models';
import { serviceTokens } from 'core/start/tokens';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';
import { startBackgroundMode } from 'core/utils/phone/BackgroundModeService';
import { Platform } from 'core/utils/platform/Platform';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { PopupService } from 'core/utils/popup/PopupService';
import { service, useInjector } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { testStorage } from 'core/utils/storage/testing/storage';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { startSyncService } from 'core/utils/sync/SyncService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { restartHeartbeatOnReset } from 'core/utils/timer/NativeTimerService';

/** Works alone at night: 30 minutes until the time alarm, a warning one minute before, 5 for the connection. */
export const LONE_GUARD = 103;
/**
 * Kept from before `useLoneWorker` replaces the global `fetch`: the replacement sends through it
 * and would otherwise call itself.
 */
const send = globalThis.fetch;
export const PATIENCE = { timeout: 60_000, interval: 20 };

export let server: DevServer;
export let phone: AlarmPhone;
export let injector: Injector;
export const network = { isOnline: true };

export const hooks = () => service(HookService);
export const touch = () => hooks().execute('SCREEN_TOUCHED');
export const popup = (): PopupHandle | undefined => service(PopupService).open.at(-1);
export const title = () => popup()?.settings.subTitle ?? popup()?.settings.title;
/**
 * A tap on a real screen is a touch as well, so the hook for touches runs before the button. Fails
 * when no popup is open.
 */
export const tap = () => {
  touch();
  popup()!.tap(popup()!.buttons[0], new Event('click'));
};
export const confirm = async () => {
  server.raiseEvent('alarm:confirmed');
  await clock.pass('1 s');
};
/**
 * Counts only sounds that start within the next four seconds, not those played before.
 */
export const hears = async (sound: string) => {
  const before = phone.played.length;
  await clock.pass('4 s');
  return phone.played.slice(before).includes(sound);
};
export const siren = () => hears('alarm');
/** The databases of the phone take their real time, while the clock runs fast. */
export const arrives = (kind: string) => vi.waitFor(() => expect(atServer()).toContain(kind), PATIENCE);
/**
 * The server looks for overdue guards only now, so that its list is up to date with the clock when
 * it is read.
 */
export const atServer = () => {
  server.timeAlarms.checkAll();
  return server.company.alarms.map(({ kind }) => kind);
};
export const TIME_ALARM = 'Lone worker protection alarm triggered';
export const WARNING = 'Warning';

/** The system gives the app no time, and then all that has waited comes at once. */
export const sleep = async (span: Parameters<typeof clock.pass>[0]) => {
  // While `awake` is closed, answers to requests are held back, too. The last second lets the app
  // deal with what has piled up, so a sleep takes one second more than `span`.
  awake.close();
  await clock.pass(span);
  awake.open();
  await clock.pass('1 s');
};

/** The guard logs in. */
export async function goOnDuty(): Promise<void> {
  // The token and the user must be there before the settings are loaded, and the settings before
  // the login hooks, which the alarms start from. The server is told of the activity directly, so
  // that both sides count from the login.
  await service(StateService).go('START', null, { fast: true });
  service(TokenSessionStorage).setToken(server.sessions.open(LONE_GUARD));
  void service(UserSessionStorage).set(new User({ id: LONE_GUARD }));
  server.timeAlarms.noteActivity(LONE_GUARD, server.now());
  await service(DeviceDAO).loadSettings();
  hooks().execute('LOGIN_VALID');
  hooks().execute('LOGIN_COMPLETE');
  await clock.pass('1 s');
}

/** One guard for the tests of a file: on duty before each of them, and at home after it. */
export function useLoneWorker(): void {
  beforeAll(async () => {
    localStorage.clear();
    registerDataClasses();
    registerSyncStores();
    phone = new AlarmPhone();
    pickUpPhone('android', phone.facilities());
    server = await createServer({ clock });
    // One app for all shifts, as on a real phone.
    const user = () => new User({ id: LONE_GUARD });
    // Without these two, an injector made by hand would not create services that are `providedIn:
    // 'root'`, and there is no Angular app to supply a zone.
    const root = [
      { provide: ɵINJECTOR_SCOPE, useValue: 'root' },
      { provide: NgZone, useClass: ɵNoopNgZone },
    ];
    injector = Injector.create({ providers: [...root, ...serviceTokens, ...testStorage({ user })] });
    useInjector(injector);
    // The address is known only once the server listens, so it is put into the config afterwards.
    Object.assign(service(Config).stage, { api: `${await server.listen()}/api/` });
    vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
      // Whether the phone is online counts at the moment of sending. The outcome, a failure
      // included, waits until the phone is awake, and a failure looks like that of the real
      // `fetch`.
      const reply = network.isOnline ? await send(...call) : undefined;
      await new Promise<void>((resolve) => awake.pass(resolve));
      if (!reply) throw new TypeError('Failed to fetch');
      return reply;
    });
    service(Platform);
    phoneIsReady();
    startSyncService();
    startBackgroundMode();
    service(Screens).register({ LOGIN: { component: class {} }, START: { component: class {} } });
    startAlarms();
    startServerEvents();
    restartHeartbeatOnReset();
    hooks().execute('RESET_APP');
    service(HardwareStatus).calls.enabled = true;
  });

  beforeEach(goOnDuty);

  afterEach(async () => {
    // Back online before the logout, so that a test that ended offline does not hinder it or the
    // next one.
    network.isOnline = true;
    Object.assign(phone, { isVolumeKnown: true, canCall: true });
    // Goes through a copy, because closing a popup may change the list.
    for (const one of [...service(PopupService).open]) one.close();
    hooks().execute('BEFORE_LOGOUT');
    hooks().execute('LOGOUT');
    hooks().execute('RESET_APP');
    server.timeAlarms.end(LONE_GUARD);
    // Lets late sounds, calls and alarms still arrive before the lists are emptied, or they would
    // show up in the next test. The lists are emptied in place, as their owners keep using the
    // same arrays.
    await clock.pass('1 min');
    for (const list of [phone.played, phone.called, server.company.alarms]) list.length = 0;
  }, 60_000);

  afterAll(async () => {
    vi.unstubAllGlobals();
    putPhoneAway();
    await server.close();
  });
}
