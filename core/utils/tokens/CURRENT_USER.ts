import { InjectionToken } from '@angular/core';

export interface CurrentUser {
  id: number;
  username?: string;
}

/** Who is logged in; nothing when nobody is. */
export const CURRENT_USER = new InjectionToken<{ getCurrent(): CurrentUser | null | undefined }>('current user');
