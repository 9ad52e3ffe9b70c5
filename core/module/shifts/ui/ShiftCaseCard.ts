import {
  Component,
  EventEmitter,
  Input,
  OnChanges,
  OnDestroy,
  Output,
  SimpleChange,
  booleanAttribute,
} from '@angular/core';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftHours } from 'core/module/shifts/ui/ShiftHours';
import { Status } from 'core/module/status/Status';
import { DurationPipe } from 'core/utils/filters/DurationPipe';
import { PrettyWeekdayAndDatePipe } from 'core/utils/filters/PrettyWeekdayAndDatePipe';
import { TapRow } from 'core/utils/lists/TapRow';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

/** A shift in a few lines. It stands out as long as it can be started. */
@Component({
  selector: 'shift-case',
  imports: [DurationPipe, PrettyWeekdayAndDatePipe, ShiftHours, TapRow, TextTruncate, TranslatePipe],
  templateUrl: './ShiftCaseCard.html',
  styleUrl: './ShiftCaseCard.scss',
})
export class ShiftCaseCard implements OnChanges, OnDestroy {
  @Input({ required: true }) entry!: ShiftCase;
  /** Counts down to the start, then to the end. */
  @Input({ transform: booleanAttribute }) showCounter = false;
  @Input({ transform: booleanAttribute }) showDate = false;
  @Input({ transform: booleanAttribute }) showGroups = false;
  /** Only a card that somebody listens to can be tapped. */
  @Output() readonly choose = new EventEmitter<ShiftCase>();
  private timer?: ReturnType<typeof setInterval>;

  /** The one that comes next changes while the list is shown. */
  ngOnChanges({ showCounter }: { showCounter?: SimpleChange }): void {
    if (!showCounter) return;
    clearInterval(this.timer);
    if (!this.showCounter) return;
    this.entry.tick();
    this.timer = setInterval(() => this.entry.tick(), 1000);
  }

  ngOnDestroy(): void {
    clearInterval(this.timer);
  }

  get isToBeSwapped(): boolean {
    const { swapRequest } = this.entry;
    return !!swapRequest && swapRequest.status !== Status.APPROVED;
  }
}
