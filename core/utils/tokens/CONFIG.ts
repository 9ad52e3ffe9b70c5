/*
 * Injects the configuration without loading its class, as the import is type-only.
 */
import { InjectionToken } from '@angular/core';
import type { Config } from 'core/utils/config/Config';

export const CONFIG = new InjectionToken<Config>('Config');
