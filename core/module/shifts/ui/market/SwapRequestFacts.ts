/*
 * Lists the facts of a swap request line by line and ends with its labels. Without a receiver the
 * request is shown as one to all, and the line of the editor appears only if there is one. The
 * status "proposed" gets a line of its own because the approval label stays empty for it; other
 * states are left to the labels.
 */
import { Component, Input } from '@angular/core';
import type { SwapRequest } from 'core/module/shifts/SwapRequest';
import { SwapLabels } from 'core/module/shifts/ui/market/SwapLabels';
import { DateAndTimeCommaSeperatedPipe } from 'core/utils/filters/DateAndTimeCommaSeperatedPipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

/** Who wants to give the shift to whom, why, and what has come of it. */
@Component({
  selector: 'swap-request-facts',
  imports: [DateAndTimeCommaSeperatedPipe, LabelPipe, SwapLabels, TextTruncate, TranslatePipe, UserNamePipe],
  template: `
    <div>{{ 'REQUEST_FROM' | label }} {{ request.user | userName }}</div>
    <div>
      {{ 'REQUEST_TO' | label }}
      {{ request.receiver ? (request.receiver | userName) : ('TO_ALL' | translate) }}
    </div>
    <div>{{ 'SUBMITTED_AT' | label }} {{ request.created | dateAndTimeCommaSeperated }}</div>
    <div>
      {{ 'REASON' | label }}
      <span [text-truncate]="request.reason" [charsThreshold]="50" [showLessLabel]="true"></span>
    </div>
    @if (request.status === 'proposed') {
      <div>{{ 'STATUS' | label }} {{ 'PROPOSED' | translate }}</div>
    }
    @if (request.editor) {
      <div>{{ 'EDITOR' | label }} {{ request.editor | userName }}</div>
    }
    <swap-labels [request]="request" />
  `,
})
export class SwapRequestFacts {
  /**
   * Its user, receiver and editor are people, shown through the same name pipe.
   */
  @Input({ required: true }) request!: SwapRequest;
}
