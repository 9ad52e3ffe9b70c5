import { InjectionToken } from '@angular/core';

export interface Feedback {
  /** What the user wrote, as he finds it in the list of what waits. */
  message: string;
  /** The message with what its readers have to know of the phone. */
  report: string;
  /** The packed log. */
  archivePath?: string;
  /** The server has asked for it, not the user. */
  isRequested?: boolean;
}

/** How feedback and reports leave the phone. Resolves with nothing when the deployment wants none. */
export const FEEDBACK_REQUESTS = new InjectionToken<{
  sendStack(text: string): Promise<unknown>;
  sendFeedback(feedback: Feedback): Promise<unknown>;
}>('FeedbackDAO');
