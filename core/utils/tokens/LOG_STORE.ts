import { InjectionToken } from '@angular/core';
import type { LogEntry } from 'core/utils/log/LogEntry';
import type { IDBManager } from 'core/utils/storage/database/adapter/IDBManager';

/** Tied to `LogIndexStorage`. */
export const LOG_STORE = new InjectionToken<IDBManager<LogEntry>>('LogIndexStorage');
