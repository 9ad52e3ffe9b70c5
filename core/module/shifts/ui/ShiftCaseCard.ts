import { Component, EventEmitter, Input, OnDestroy, OnInit, Output, booleanAttribute } from '@angular/core';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { Status } from 'core/module/status/Status';
import { DurationPipe } from 'core/utils/filters/DurationPipe';
import { PrettyWeekdayAndDatePipe } from 'core/utils/filters/PrettyWeekdayAndDatePipe';
import { WeekdayPipe } from 'core/utils/filters/WeekdayPipe';
import { TapRow } from 'core/utils/lists/TapRow';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

/** A shift in a few lines. It stands out as long as it can be started. */
@Component({
  selector: 'shift-case',
  imports: [DurationPipe, PrettyWeekdayAndDatePipe, TapRow, TextTruncate, TranslatePipe, WeekdayPipe],
  templateUrl: './ShiftCaseCard.html',
  styleUrl: './ShiftCaseCard.scss',
})
export class ShiftCaseCard implements OnInit, OnDestroy {
  @Input({ required: true }) entry!: ShiftCase;
  /** Counts down to the start, then to the end. */
  @Input({ transform: booleanAttribute }) showCounter = false;
  @Input({ transform: booleanAttribute }) showDate = false;
  @Input({ transform: booleanAttribute }) showGroups = false;
  /** Only a card that somebody listens to can be tapped. */
  @Output() readonly choose = new EventEmitter<ShiftCase>();
  private timer?: ReturnType<typeof setInterval>;

  ngOnInit(): void {
    if (!this.showCounter) return;
    this.entry.tick();
    this.timer = setInterval(() => this.entry.tick(), 1000);
  }

  ngOnDestroy(): void {
    clearInterval(this.timer);
  }

  get endsOnAnotherDay(): boolean {
    return this.entry.start.date !== this.entry.end.date;
  }

  get isToBeSwapped(): boolean {
    const { swapRequest } = this.entry;
    return !!swapRequest && swapRequest.status !== Status.APPROVED;
  }
}
