/*
 * Shows the hours of a shift, with weekdays only if it ends on another day than it starts: "14:00
 * - 23:59", but "Wednesday 20:00 - Thursday 04:00".
 */
import { Component, Input } from '@angular/core';
import { dayOf, hourOf, type ShiftCase } from 'core/module/shifts/ShiftCase';
import { WeekdayPipe } from 'core/utils/filters/WeekdayPipe';

/** From when to when; a night shift with the days. */
@Component({
  selector: 'shift-hours',
  imports: [WeekdayPipe],
  template: `
    @let start = hourOf(entry.start);
    @let end = hourOf(entry.end);
    @if (dayOf(entry.start) !== dayOf(entry.end)) {
      {{ entry.start.iso | weekday }} {{ start }} - {{ entry.end.iso | weekday }} {{ end }}
    } @else {
      {{ start }} - {{ end }}
    }
  `,
  host: { class: 'capital' },
})
export class ShiftHours {
  @Input({ required: true }) entry!: ShiftCase;
  /**
   * Templates reach only members of their class, hence the imported functions as fields.
   */
  readonly dayOf = dayOf;
  readonly hourOf = hourOf;
}
