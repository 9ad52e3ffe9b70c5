import { Injectable } from '@angular/core';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { PageDatabases } from 'core/utils/storage/database/adapter/PageDatabases';
import { SQLitePlugin } from 'core/utils/storage/database/adapter/SQLitePlugin';

/** Deletes all databases. Open ones are not closed first: the app reloads afterwards. */
@Injectable({ providedIn: 'root' })
export class DBStorageCleaner {
  clean(): Promise<void> {
    return service(Platform).isBrowser ? service(PageDatabases).dropAll() : service(SQLitePlugin).dropAll();
  }
}
