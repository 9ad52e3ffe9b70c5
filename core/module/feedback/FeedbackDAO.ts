import { Injectable, inject } from '@angular/core';
import { FeedbackBroker } from 'core/module/feedback/FeedbackBroker';
import { Device } from 'core/utils/platform/Device';

/** Feedback and reports of this phone. */
@Injectable({ providedIn: 'root' })
export class FeedbackDAO {
  private readonly broker = inject(FeedbackBroker);

  sendFeedback(message: string, archivePath?: string): Promise<unknown> {
    return this.broker.sendFeedback(message, archivePath, Device.uuid);
  }

  sendStack(text: string): Promise<unknown> {
    return this.broker.sendStack(text, Device.uuid);
  }
}
