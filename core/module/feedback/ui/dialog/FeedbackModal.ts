/*
 * Adds an entry to the header that opens FeedbackDialog as a modal. startFeedbackModal() has to
 * run once at start-up for the entry to appear.
 */
import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { bugOutline } from 'ionicons/icons';
import { FeedbackDialog } from 'core/module/feedback/ui/dialog/FeedbackDialog';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';

// The entry below names this icon 'bug-outline', which ionicons can only resolve after it was
// registered here.
addIcons({ bugOutline });

/** The entry of the bar that leads to the feedback. */
@Injectable({ providedIn: 'root' })
export class FeedbackModal {
  private readonly header = inject(HeaderService);
  private readonly modals = inject(ModalService);

  init(): void {
    this.header.add(
      new HeaderEntry({
        icon: 'bug-outline',
        label: 'GIVE_FEEDBACK',
        priority: Priority.VERY_LOW,
        // A tap beside the dialog does not close it; its header or a saved feedback does.
        open: () =>
          this.modals.create({ component: FeedbackDialog, name: 'FeedbackModal', backdropClickToClose: false }),
      }),
    );
  }
}

/** Start-up step. */
export function startFeedbackModal(): void {
  service(FeedbackModal).init();
}
