import { InjectionToken } from '@angular/core';

/** How feedback and reports leave the phone. Resolves with nothing when the deployment wants none. */
export const FEEDBACK_REQUESTS = new InjectionToken<{
  sendStack(text: string): Promise<unknown>;
  sendFeedback(text: string, archivePath?: string): Promise<unknown>;
}>('FeedbackDAO');
