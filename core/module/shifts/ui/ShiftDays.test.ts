/*
 * Renders the day list and the hours of a shift in a small host component and reads the result
 * back as plain text. The clock stands at noon on March 2, 2026, so that "today" is fixed, and the
 * shifts go through the mapper as ISO strings. The cases cover the order and the headings, a
 * change of time zone while the list is shown, and a shift that ends in the last second of its
 * day.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseMapper } from 'core/module/shifts/ShiftCaseMapper';
import { ShiftDays } from 'core/module/shifts/ui/ShiftDays';
import { ShiftHours } from 'core/module/shifts/ui/ShiftHours';
import { UserDAO } from 'core/module/user/UserDAO';
import { service } from 'core/utils/service';

@Component({
  imports: [ShiftDays, ShiftHours],
  template: `
    <shift-days showToday [entries]="entries">
      <ng-template let-one><shift-hours [entry]="one" /> {{ one.id }}</ng-template>
    </shift-days>
  `,
})
class Roster {
  entries: ShiftCase[] = [];
}

describe('Shifts under their days', () => {
  beforeEach(() => {
    // Months count from zero, so 2 is March. Only Date is faked; timers keep running for real.
    vi.useFakeTimers({ now: new Date(2026, 2, 2, 12), toFake: ['Date'] });
    TestBed.configureTestingModule({ providers: [{ provide: UserDAO, useValue: { getCurrent: () => undefined } }] });
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllEnvs();
  });

  /** By their days in March and their hours. */
  function show(...times: [number, number][]): string[] {
    const roster = TestBed.createComponent(Roster);
    // Ids follow the order of the arguments, so the last character of a line tells which shift
    // stands there. This holds for up to nine shifts.
    roster.componentInstance.entries = times.map(([day, hour], index) => {
      const at = (hours: number) => new Date(2026, 2, day, hours).toISOString();
      return service(ShiftCaseMapper).map({ id: index + 1, start: at(hour), end: at(hour + 4) });
    });
    roster.detectChanges();
    const items = [...(roster.nativeElement as HTMLElement).querySelectorAll('li')];
    return items.map((item) => {
      const days = [...item.querySelectorAll('h2')].map(({ textContent }) => textContent.trim());
      return [...days, item.textContent.trim().slice(-1)].join(' / ');
    });
  }

  it('stand in their order, each day is named once, and today also when it is free', () => {
    // The second shift given starts first. On March 3 the one at 6:00 goes before the one at
    // 14:00, which therefore has no heading and leaves just its id.
    expect(show([3, 14], [2, 20], [3, 6])).toEqual(['Today, March 2, 2026 / 2', 'Tuesday, March 3, 2026 / 3', '1']);
    expect(show([3, 6])).toEqual(['Today, March 2, 2026 / Tuesday, March 3, 2026 / 1']);
    // Past midnight, in a shift that began yesterday.
    expect(show([1, 18], [2, 18])).toEqual(['Sunday, March 1, 2026 / 1', 'Today, March 2, 2026 / 2']);
  });

  it('follow the phone into another time zone, the day together with the hours', () => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    const roster = TestBed.createComponent(Roster);
    const shift = { id: 1, start: '2026-03-05T01:00:00Z', end: '2026-03-05T09:00:00Z' };
    roster.componentInstance.entries = [service(ShiftCaseMapper).map(shift)];
    const shown = () => {
      roster.detectChanges();
      return (roster.nativeElement as HTMLElement).textContent.replace(/\s+/g, ' ').trim();
    };
    expect(shown()).toBe('Today, March 2, 2026Thursday, March 5, 2026 02:00 - 10:00 1');
    // The entries stay the same, only the zone changes: 01:00 UTC is 02:00 on Thursday in Berlin,
    // but 20:00 on Wednesday in New York.
    vi.stubEnv('TZ', 'America/New_York');
    expect(shown()).toBe('Today, March 2, 2026Wednesday, March 4, 2026 Wednesday 20:00 - Thursday 04:00 1');
  });

  it('end on their day when they last until its last second', () => {
    const hours = TestBed.createComponent(ShiftHours);
    const [start, end] = [new Date(2026, 2, 5, 14), new Date(2026, 2, 5, 23, 59, 59)].map((date) => date.toISOString());
    hours.componentRef.setInput('entry', service(ShiftCaseMapper).map({ id: 1, start, end }));
    hours.detectChanges();
    expect((hours.nativeElement as HTMLElement).textContent.trim()).toBe('14:00 - 23:59');
  });
});
