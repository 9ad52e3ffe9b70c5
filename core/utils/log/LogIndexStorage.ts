/*
 * Ties log entries to the object store that keeps them. `defineLogStore` has to run before a
 * `LogIndexStorage` is first created, since the constructor reads the `LOG` slot that it fills.
 */
import { Injectable } from '@angular/core';
import { LogEntry } from 'core/utils/log/LogEntry';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import { DBObjectStoresApp } from 'core/utils/storage/database/adapter/DBObjectStoresApp';
import { DBStorageApp } from 'core/utils/storage/database/adapter/DBStorageApp';

/** The persisted log. */
@Injectable({ providedIn: 'root' })
export class LogIndexStorage extends DBStorageApp<LogEntry> {
  constructor() {
    // Reads the slot once, at construction; a definition put there later does not reach this
    // instance.
    super(DBObjectStoresApp['LOG']);
  }
}

/** Configuration step. */
export function defineLogStore(): void {
  DBObjectStoresApp['LOG'] = new DBObjectStore({ name: 'log_v2', type: SerializerMapping.LogEntry });
}
