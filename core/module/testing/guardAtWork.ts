import { TestBed } from '@angular/core/testing';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { registerDataClasses } from 'core/start/models';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { Session } from 'core/utils/storage/session/Session';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';
import { startSyncService } from 'core/utils/sync/SyncService';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { UnwrittenRequests } from 'core/utils/sync/UnwrittenRequests';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';

export const GUARD = 101;
export const PATIENCE = { timeout: 60_000, interval: 20 };

/** For tests of what a logged-in guard does: a server of his own, the real queue and the real storage. */
export async function startWork(): Promise<DevServer> {
  localStorage.clear();
  registerDataClasses();
  registerSyncStores();
  const user = new User({ id: GUARD, firstName: 'Jonas', lastName: 'Brandt', modules: { cases: true } });
  user.permissions!.memos = true;
  const current = { getCurrent: () => user };
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => user }),
      { provide: CURRENT_ZONE, useExisting: ZoneDAO },
      { provide: UserDAO, useValue: current },
    ],
  });
  const server = await createServer();
  Object.assign(service(Config).stage, { api: `${await server.listen()}/api/`, resyncTime: 50 });
  service(Config).stage.dev.enable.consoleLog = false;
  service(TokenSessionStorage).setToken(server.sessions.open(GUARD));
  startSyncService();
  service(HookService).execute('LOGIN_VALID');
  return server;
}

/** As after a kill: what was stored is built again. */
export async function restart(): Promise<void> {
  const { token } = service(Session).get(); // has a place of its own on the phone
  service(Session).set({ ...(await service(SessionSerializer).load()), token });
}

/** What is still being written must end before the page of the test does. */
export async function endWork(server: DevServer): Promise<void> {
  // The next one comes after seconds, when the page has gone.
  Object.assign(service(ToastService), { show: () => undefined });
  service(HookService).execute('RESET_APP');
  await vi.waitFor(() => expect(service(UnwrittenRequests).of(GUARD).isEmpty).toBe(true), PATIENCE);
  await server.close();
}
