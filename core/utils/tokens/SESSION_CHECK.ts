import { InjectionToken } from '@angular/core';

/** Asks the server whether the user's session still holds. */
export const SESSION_CHECK = new InjectionToken<{
  checkUserSession(canceller: PromiseLike<unknown>): Promise<unknown>;
}>('session check');
