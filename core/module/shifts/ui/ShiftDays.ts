/*
 * Sorts shifts by their start and puts a date heading before the first one of a day. The sorting
 * happens in change detection, before the template compares the day of a shift with that of its
 * predecessor. The shift itself is drawn by the template that the parent has put inside.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, ContentChild, DoCheck, Input, TemplateRef, booleanAttribute } from '@angular/core';
import { dayOf, type ShiftCase } from 'core/module/shifts/ShiftCase';
import { DateDivider } from 'core/module/shifts/ui/DateDivider';
import * as _ from 'core/utils/_';
import { LongList } from 'core/utils/lists/LongList';

/**
 * Shifts under their days, the earliest first. The template inside is the card of one:
 *
 *     <shift-days [entries]="shifts"><ng-template let-one><shift-case [entry]="one" /></ng-template></shift-days>
 */
@Component({
  selector: 'shift-days',
  imports: [DateDivider, LongList, NgTemplateOutlet],
  template: `
    <ul class="cards">
      <div *longList="let one of sorted">
        @let index = sorted.indexOf(one);
        @let day = dayOf(one.start);
        @if (index === 0 || dayOf(sorted[index - 1].start) !== day) {
          <date-divider [index]="index" [date]="day" [iso]="one.start.iso" [showToday]="showToday" />
        }
        <ng-container [ngTemplateOutlet]="card" [ngTemplateOutletContext]="{ $implicit: one }" />
      </div>
    </ul>
  `,
})
export class ShiftDays implements DoCheck {
  @Input({ required: true }) entries: readonly ShiftCase[] = [];
  @Input({ transform: booleanAttribute }) showToday = false;
  @ContentChild(TemplateRef) card!: TemplateRef<{ $implicit: ShiftCase }>;
  readonly dayOf = dayOf;
  sorted: ShiftCase[] = [];

  /** Whoever owns the list changes it in place. */
  ngDoCheck(): void {
    // An in-place change keeps the reference of the input, so ngOnChanges would not notice it.
    // Start times are compared as ISO text.
    this.sorted = _.sortBy(this.entries, [({ start }) => start.iso]);
  }
}
