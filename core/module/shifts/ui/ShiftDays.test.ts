import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseMapper } from 'core/module/shifts/ShiftCaseMapper';
import { ShiftDays } from 'core/module/shifts/ui/ShiftDays';
import { UserDAO } from 'core/module/user/UserDAO';
import { service } from 'core/utils/service';

@Component({
  imports: [ShiftDays],
  template: `
    <shift-days showToday [entries]="entries">
      <ng-template let-one>{{ one.id }}</ng-template>
    </shift-days>
  `,
})
class Roster {
  entries: ShiftCase[] = [];
}

describe('Shifts under their days', () => {
  beforeEach(() => {
    vi.useFakeTimers({ now: new Date(2026, 2, 2, 12), toFake: ['Date'] });
    TestBed.configureTestingModule({ providers: [{ provide: UserDAO, useValue: { getCurrent: () => undefined } }] });
  });
  afterEach(() => vi.useRealTimers());

  /** By their days in March and their hours. */
  function show(...times: [number, number][]): string[] {
    const roster = TestBed.createComponent(Roster);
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
    expect(show([3, 14], [2, 20], [3, 6])).toEqual(['Today, March 2, 2026 / 2', 'Tuesday, March 3, 2026 / 3', '1']);
    expect(show([3, 6])).toEqual(['Today, March 2, 2026 / Tuesday, March 3, 2026 / 1']);
    // Past midnight, in a shift that began yesterday.
    expect(show([1, 18], [2, 18])).toEqual(['Sunday, March 1, 2026 / 1', 'Today, March 2, 2026 / 2']);
  });
});
