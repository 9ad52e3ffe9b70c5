import { InjectionToken } from '@angular/core';

/** Keeps the databases of a desktop browser, where the engine only has them in memory. */
export interface DatabaseImages {
  loadDatabase(name: string): Promise<Uint8Array | undefined>;
  saveDatabase(name: string, bytes: Uint8Array): Promise<void>;
  dropDatabases(): Promise<void>;
}

export const DATABASE_IMAGES = new InjectionToken<DatabaseImages>('DebugStorage');
