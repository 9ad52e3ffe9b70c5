import { InjectionToken } from '@angular/core';

/** The configuration that a developer stored on this phone: a part of the stage, or nothing. */
export const DEBUG_STORAGE = new InjectionToken<{ getConfig(): unknown }>('DebugStorage');
