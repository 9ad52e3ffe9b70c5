/*
 * Injecting the log export by this token loads none of its code.
 */
import { InjectionToken } from '@angular/core';
import type { LogExport } from 'core/utils/log/LogExport';

export const LOG_EXPORT = new InjectionToken<LogExport>('LogExport');
