/*
 * Adds the phone's id to feedback and reports before FeedbackBroker sends them. Device.uuid is
 * read at each call and may still be undefined, which the broker accepts.
 */
import { Injectable, inject } from '@angular/core';
import { FeedbackBroker } from 'core/module/feedback/FeedbackBroker';
import { Device } from 'core/utils/platform/Device';
import type { Feedback } from 'core/utils/tokens/FEEDBACK_REQUESTS';

/** Feedback and reports of this phone. */
@Injectable({ providedIn: 'root' })
export class FeedbackDAO {
  private readonly broker = inject(FeedbackBroker);

  sendFeedback(feedback: Feedback): Promise<unknown> {
    return this.broker.sendFeedback(feedback, Device.uuid);
  }

  sendStack(text: string): Promise<unknown> {
    return this.broker.sendStack(text, Device.uuid);
  }
}
