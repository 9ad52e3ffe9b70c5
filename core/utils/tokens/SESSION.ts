/*
 * The type-only import keeps `Session` from being loaded along with its token.
 */
import { InjectionToken } from '@angular/core';
import type { Session } from 'core/utils/storage/session/Session';

export const SESSION = new InjectionToken<Session>('Session');
