/*
 * Sets up and takes down the surroundings for tests of a logged-in guard. startWork() prepares
 * storage and user, starts a server, points the configuration to it and then reports the login.
 * endWork() takes the server that startWork() returned and closes it once nothing is left to
 * write.
 */
import { TestBed } from '@angular/core/testing';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { registerDataClasses } from 'core/start/models';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';
import { startSyncService } from 'core/utils/sync/SyncService';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { UnwrittenRequests } from 'core/utils/sync/UnwrittenRequests';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';

/**
 * Id of the user here and of his session on the server; the two must agree.
 */
export const GUARD = 101;
export const PATIENCE = { timeout: 60_000, interval: 20 };

/** For tests of what a logged-in guard does: a server of his own, the real queue and the real storage. */
export async function startWork(): Promise<DevServer> {
  // Keeps what an earlier test stored from being taken for this user's.
  localStorage.clear();
  registerDataClasses();
  registerSyncStores();
  const user = new User({ id: GUARD, firstName: 'Jonas', lastName: 'Brandt', modules: { cases: true } });
  user.permissions!.memos = true;
  const current = { getCurrent: () => user };
  // Has to come before the first service() call, as TestBed accepts no providers once something
  // has been injected.
  TestBed.configureTestingModule({
    providers: [...testStorage({ user: () => user }), { provide: UserDAO, useValue: current }],
  });
  const server = await createServer();
  // The address is known only when the server listens, so the configuration is filled in before
  // the queue starts and the login is reported.
  Object.assign(service(Config).stage, { api: `${await server.listen()}/api/`, resyncTime: 50 });
  service(TokenSessionStorage).setToken(server.sessions.open(GUARD));
  startSyncService();
  service(HookService).execute('LOGIN_VALID');
  return server;
}

/** What is still being written must end before the page of the test does. */
export async function endWork(server: DevServer): Promise<void> {
  // The reset comes first, then the wait for the user's unwritten requests, and the server closes
  // last.
  service(HookService).execute('RESET_APP');
  await vi.waitFor(() => expect(service(UnwrittenRequests).of(GUARD).isEmpty).toBe(true), PATIENCE);
  await server.close();
}
