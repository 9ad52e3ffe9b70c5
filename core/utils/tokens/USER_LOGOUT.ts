import { InjectionToken } from '@angular/core';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** Tells the server, by the queue, that the user leaves. */
export const USER_LOGOUT = new InjectionToken<{ logout(): Promise<RequestTicket | undefined> }>('logout request');
