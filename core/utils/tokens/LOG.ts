import { InjectionToken } from '@angular/core';

/** What bases of other classes, and the services that `Log` itself needs, use of the log. */
export interface Logger {
  debug(text: unknown, data?: unknown): unknown;
  info(text: unknown, data?: unknown): unknown;
  warn(text: unknown, data?: unknown): unknown;
  error(text: unknown, data?: unknown): unknown;
  /** Kept on the phone, at any level. */
  file: { info(text: unknown, data?: unknown): unknown };
}

export const LOG = new InjectionToken<Logger>('Log');
