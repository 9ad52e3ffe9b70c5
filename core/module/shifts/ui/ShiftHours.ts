import { Component, Input } from '@angular/core';
import { dayOf, type ShiftCase } from 'core/module/shifts/ShiftCase';
import { FormatDatePipe } from 'core/utils/filters/FormatDatePipe';
import { WeekdayPipe } from 'core/utils/filters/WeekdayPipe';

/** From when to when; a night shift with the days. */
@Component({
  selector: 'shift-hours',
  imports: [FormatDatePipe, WeekdayPipe],
  template: `
    @let start = entry.start.iso | formatDate: 'HH:mm';
    @let end = entry.end.iso | formatDate: 'HH:mm';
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
  readonly dayOf = dayOf;
}
