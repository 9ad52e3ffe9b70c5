/*
 * Shows one open shift as a row with its name, its hours and the number of applications, and emits
 * the shift when the row is tapped. The needed number appears only above one, as in "1 / 2". If
 * the user has applied himself, a label says so, next to the answer of the office.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ApprovalLabel } from 'core/module/shifts/ui/market/ApprovalLabel';
import { ShiftHours } from 'core/module/shifts/ui/ShiftHours';
import { TapRow } from 'core/utils/lists/TapRow';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** A shift that still needs somebody, and how many want it. */
@Component({
  selector: 'shift-case-market-offer',
  imports: [ApprovalLabel, ShiftHours, TapRow, TranslatePipe],
  template: `
    <tap-row [title]="entry.shift?.name ?? ''" (tap)="choose.emit(entry)">
      <shift-hours class="row-note" [entry]="entry" />
      <span class="row-note">
        <span class="label" [class]="colour">{{ count }}</span>
        @if (required > 1) {
          / <span class="label" [class]="colour">{{ required }}</span>
        }
        {{ (count === 1 ? 'APPLICATION' : 'APPLICATIONS') | translate }}
      </span>
      @if (entry.ownApplication; as own) {
        <div class="labels">
          <span class="label balanced">{{ 'APPLIED_FOR_SHIFT' | translate }}</span>
          <approval-label [status]="own.status" />
        </div>
      }
    </tap-row>
  `,
  styleUrl: '../ShiftCaseCard.scss',
})
export class ShiftCaseMarketOffer {
  @Input({ required: true }) entry!: ShiftCase;
  @Output() readonly choose = new EventEmitter<ShiftCase>();

  get count(): number {
    return this.entry.applications?.length ?? 0;
  }

  /**
   * One application for two places gives "energized", two or three give "balanced". Without a
   * known need the result is "balanced" too, as 0 is not less than 0.
   */
  get colour(): string {
    return this.count < this.required ? 'energized' : 'balanced';
  }

  get required(): number {
    return this.entry.shift?.requiredWorkers ?? 0;
  }
}
