import { InjectionToken, type Type } from '@angular/core';

/** The dialog over a watcher of the set-up, which shows the watcher's own list. */
export const SETUP_NOTICE = new InjectionToken<Type<unknown>>('SetupNotice');
