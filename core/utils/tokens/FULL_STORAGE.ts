import { InjectionToken } from '@angular/core';
import type { FullStorage } from 'core/utils/storage/FullStorage';

/** Makes room when the local storage is full. */
export const FULL_STORAGE = new InjectionToken<FullStorage>('FullStorage');
