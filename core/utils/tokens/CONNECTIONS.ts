import { InjectionToken } from '@angular/core';
import type { ConnectionManager } from 'core/utils/storage/database/adapter/ConnectionManager';

/** Opens the databases for the store managers. */
export const CONNECTIONS = new InjectionToken<ConnectionManager>('ConnectionManager');
