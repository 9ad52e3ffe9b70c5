/*
 * Without a factory, plain injection fails until a `SessionSerializer` is provided here.
 */
import { InjectionToken } from '@angular/core';
import type { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';

export const SESSION_SERIALIZER = new InjectionToken<SessionSerializer>('SessionSerializer');
