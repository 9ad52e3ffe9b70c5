import { InjectionToken } from '@angular/core';

/** The screen that is shown, for services on which the screens themselves are built. */
export const SCREENS = new InjectionToken<{ readonly current?: { readonly name: string } }>('Screens');
