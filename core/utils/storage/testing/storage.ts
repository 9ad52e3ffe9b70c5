import { Provider } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Config } from 'core/utils/config/Config';
import { Log } from 'core/utils/log/Log';
import { ConnectionManager } from 'core/utils/storage/database/adapter/ConnectionManager';
import { SQLITE_FOLDER } from 'core/utils/storage/database/adapter/loadSQLite';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { CONNECTIONS } from 'core/utils/tokens/CONNECTIONS';
import { CURRENT_USER, CurrentUser } from 'core/utils/tokens/CURRENT_USER';
import { DATABASE_IMAGES, DatabaseImages } from 'core/utils/tokens/DATABASE_IMAGES';
import { HOOKS } from 'core/utils/tokens/HOOKS';
import { LOG } from 'core/utils/tokens/LOG';

/** Keeps the databases of a test, like a phone that is switched off and on again. */
export class MemoryImages implements DatabaseImages {
  private readonly images = new Map<string, Uint8Array>();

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

/**
 * For tests: real databases in memory, new for every test, and the services that the storage asks for.
 *
 *     TestBed.configureTestingModule({ providers: testStorage({ user: () => ({ id: 7 }) }) });
 */
export function testStorage({
  user = () => null,
  images = new MemoryImages(),
}: { user?: () => CurrentUser | null; images?: DatabaseImages } = {}): Provider[] {
  return [
    { provide: SQLITE_FOLDER, useValue: 'node_modules/@sqlite.org/sqlite-wasm/dist/' },
    { provide: DATABASE_IMAGES, useValue: images },
    { provide: CURRENT_USER, useValue: { getCurrent: user } },
    { provide: CONNECTIONS, useExisting: ConnectionManager },
    { provide: CONFIG, useExisting: Config },
    { provide: HOOKS, useExisting: HookService },
    { provide: LOG, useExisting: Log },
  ];
}
