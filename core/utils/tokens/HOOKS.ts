/*
 * The token has no factory, so `HookService` must be provided under it.
 */
import { InjectionToken } from '@angular/core';
import type { HookService } from 'core/utils/HookService';

export const HOOKS = new InjectionToken<HookService>('HookService');
