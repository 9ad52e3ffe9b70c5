/*
 * Turns a swap request into labels: the user's own application first, else that somebody takes the
 * shift, and then the answer of the office.
 */
import { Component, Input } from '@angular/core';
import type { SwapRequest } from 'core/module/shifts/SwapRequest';
import { ApprovalLabel } from 'core/module/shifts/ui/market/ApprovalLabel';
import { Status } from 'core/module/status/Status';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Whether somebody takes the shift, and what the office says to it. */
@Component({
  selector: 'swap-labels',
  imports: [ApprovalLabel, TranslatePipe],
  template: `
    <div class="labels">
      @if (request.applied) {
        <span class="label balanced">{{ 'APPLIED_FOR_SHIFT' | translate }}</span>
      } @else if (isTakenOver) {
        <span class="label balanced">{{ 'SWAP_REQUEST_ACCEPTED' | translate }}</span>
      }
      <approval-label [status]="request.status" />
    </div>
  `,
})
export class SwapLabels {
  @Input({ required: true }) request!: SwapRequest;

  /**
   * A receiver alone is not enough, as he may only have been asked: with "proposed" this is false,
   * with "pending" or "approved" it is true.
   */
  get isTakenOver(): boolean {
    const { receiver, status } = this.request;
    return !!receiver && (status === Status.PENDING || status === Status.APPROVED);
  }
}
