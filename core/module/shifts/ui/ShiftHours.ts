import { Component, Input } from '@angular/core';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { WeekdayPipe } from 'core/utils/filters/WeekdayPipe';

/** From when to when; a night shift with the days. */
@Component({
  selector: 'shift-hours',
  imports: [WeekdayPipe],
  template: `
    @if (entry.start.date !== entry.end.date) {
      {{ entry.start.iso | weekday }} {{ entry.start.time }} - {{ entry.end.iso | weekday }} {{ entry.end.time }}
    } @else {
      {{ entry.start.time }} - {{ entry.end.time }}
    }
  `,
  host: { class: 'capital' },
})
export class ShiftHours {
  @Input({ required: true }) entry!: ShiftCase;
}
