import { InjectionToken } from '@angular/core';

/** Tells whoever was protected that he no longer is. `begin` gives false when there is nobody to tell. */
export const SESSION_END_WARNING = new InjectionToken<{ begin(): boolean }>('session end warning');
