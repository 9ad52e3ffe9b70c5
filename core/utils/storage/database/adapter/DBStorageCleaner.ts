import { Injectable } from '@angular/core';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { PageDatabases } from 'core/utils/storage/database/adapter/PageDatabases';
import { SQLitePlugin } from 'core/utils/storage/database/adapter/SQLitePlugin';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { LOG } from 'core/utils/tokens/LOG';
import { SESSION_SERIALIZER } from 'core/utils/tokens/SESSION_SERIALIZER';

/** Deletes all databases. Open ones are not closed first: the app reloads afterwards. */
@Injectable({ providedIn: 'root' })
export class DBStorageCleaner {
  clean(): Promise<void> {
    return service(Platform).isBrowser ? service(PageDatabases).dropAll() : service(SQLitePlugin).dropAll();
  }
}

/** Start-up step: a developer wants to begin without any data. */
export function cleanDatabasesAtStart(): void {
  if (!service(CONFIG).stage.dev.database.cleanStart) return;
  // The app's database may be open already, and then still has its rows.
  Promise.all([service(SESSION_SERIALIZER).unset(), service(DBStorageCleaner).clean()]).catch((error: unknown) =>
    service(LOG).warn('Databases not cleaned', error),
  );
}
