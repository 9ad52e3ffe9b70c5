import { InjectionToken } from '@angular/core';

/** What the log needs of `FeedbackService`. */
export interface ErrorReports {
  sendStack(text: string): unknown;
}

export const FEEDBACK = new InjectionToken<ErrorReports>('FeedbackService');
