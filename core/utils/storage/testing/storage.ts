/*
 * Builds the providers with which a test runs the storage on databases held in memory. testStorage
 * defines the session store and then binds each token, either to a value that the test may replace
 * (images, user, log) or, through useExisting, to the real service, so that the token and the
 * class give one and the same instance. Two setups that are handed the same MemoryImages share its
 * content: what was saved in the first can be loaded in the second.
 */
import { Provider } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Config } from 'core/utils/config/Config';
import { ConnectionManager } from 'core/utils/storage/database/adapter/ConnectionManager';
import { Session } from 'core/utils/storage/session/Session';
import { defineSessionStore } from 'core/utils/storage/session/SessionIndexedStorage';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { CONNECTIONS } from 'core/utils/tokens/CONNECTIONS';
import { CURRENT_USER, CurrentUser } from 'core/utils/tokens/CURRENT_USER';
import { DATABASE_IMAGES, DatabaseImages } from 'core/utils/tokens/DATABASE_IMAGES';
import { HOOKS } from 'core/utils/tokens/HOOKS';
import { LOG, Logger } from 'core/utils/tokens/LOG';
import { SESSION } from 'core/utils/tokens/SESSION';
import { SESSION_SERIALIZER } from 'core/utils/tokens/SESSION_SERIALIZER';

/** Keeps the databases of a test, like a phone that is switched off and on again. */
export class MemoryImages implements DatabaseImages {
  /**
   * Keeps the very arrays it is given, without a copy: bytes changed after saving are changed here
   * too.
   */
  private readonly images = new Map<string, Uint8Array>();

  /**
   * Resolves with undefined for a name that was never saved, or that was dropped since.
   */
  loadDatabase(name: string): Promise<Uint8Array | undefined> {
    return Promise.resolve(this.images.get(name));
  }

  saveDatabase(name: string, bytes: Uint8Array): Promise<void> {
    this.images.set(name, bytes);
    return Promise.resolve();
  }

  dropDatabases(): Promise<void> {
    this.images.clear();
    return Promise.resolve();
  }
}

const silent = () => undefined;
const silentLog: Logger = { debug: silent, info: silent, warn: silent, error: silent, file: { info: silent } };

/**
 * For tests: real databases in memory, new for every test, the session, and the services that the storage asks for.
 *
 *     TestBed.configureTestingModule({ providers: testStorage({ user: () => ({ id: 7 }) }) });
 */
export function testStorage({
  log = silentLog,
  user = () => null,
  images = new MemoryImages(),
}: { user?: () => CurrentUser | null; images?: DatabaseImages; log?: Logger } = {}): Provider[] {
  // Stands outside the providers: it runs at every call, before an injector is made from them.
  defineSessionStore();
  return [
    { provide: DATABASE_IMAGES, useValue: images },
    { provide: CURRENT_USER, useValue: { getCurrent: user } },
    { provide: CONNECTIONS, useExisting: ConnectionManager },
    { provide: CONFIG, useExisting: Config },
    { provide: HOOKS, useExisting: HookService },
    { provide: LOG, useValue: log },
    { provide: SESSION, useExisting: Session },
    { provide: SESSION_SERIALIZER, useExisting: SessionSerializer },
  ];
}
