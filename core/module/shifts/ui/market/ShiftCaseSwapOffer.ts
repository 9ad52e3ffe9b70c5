/*
 * Shows one shift with a swap request as a row: its name and hours, who asks, and the labels for
 * the state of the request. An entry without a request keeps its name and hours and loses the
 * rest. A tap changes nothing here, it only hands the entry to the parent.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { SwapLabels } from 'core/module/shifts/ui/market/SwapLabels';
import { ShiftHours } from 'core/module/shifts/ui/ShiftHours';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { TapRow } from 'core/utils/lists/TapRow';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** A shift that somebody wants to give away, and how far that is. */
@Component({
  selector: 'shift-case-swap-offer',
  imports: [ShiftHours, SwapLabels, TapRow, TranslatePipe, UserNamePipe],
  template: `
    <tap-row [title]="entry.shift?.name ?? ''" (tap)="choose.emit(entry)">
      <shift-hours class="row-note" [entry]="entry" />
      @if (entry.swapRequest; as request) {
        <span class="row-note">
          {{ 'REQUEST_FROM' | translate }}
          <span class="label">{{ request.user | userName }}</span>
        </span>
        <swap-labels [request]="request" />
      }
    </tap-row>
  `,
  styleUrl: '../ShiftCaseCard.scss',
})
export class ShiftCaseSwapOffer {
  @Input({ required: true }) entry!: ShiftCase;
  /**
   * Passes on the same object that came in as the entry.
   */
  @Output() readonly choose = new EventEmitter<ShiftCase>();
}
