import { InjectionToken } from '@angular/core';

/** Whether the user wants to hear the tag reader; on unless switched off. */
export const SCAN_SOUND = new InjectionToken<{ isScanSoundEnabled(): boolean }>('scan sound');
