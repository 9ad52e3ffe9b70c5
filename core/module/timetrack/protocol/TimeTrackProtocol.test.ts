/*
 * Checks which times TimeTrackProtocol lists, in which order and under which day, by reading the
 * text that it renders. The times are made in the machine's own zone, because the days are grouped
 * by the user's clock. It is 10:00 on the 5th when a test begins.
 */
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { TimeTrackProtocol } from 'core/module/timetrack/protocol/TimeTrackProtocol';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';

/**
 * Months count from 0, so 2 is March.
 */
const local = (day: number, hours: number, minutes = 0) => new Date(2026, 2, day, hours, minutes).toISOString();

describe('The protocol of clocked times', () => {
  let protocol: ComponentFixture<TimeTrackProtocol>;

  beforeEach(() => {
    vi.useFakeTimers({ now: new Date(local(5, 10)) });
    // arrange looks for started shifts whenever it takes on a new running time; none are needed
    // here.
    TestBed.configureTestingModule({ providers: [{ provide: ShiftDAO, useValue: { getNext: () => [] } }] });
    protocol = TestBed.createComponent(TimeTrackProtocol);
  });

  afterEach(() => vi.useRealTimers());

  async function lines(): Promise<string[]> {
    protocol.detectChanges();
    // The list waits 500 ms before it fetches, so a second is enough for it to fill.
    await vi.advanceTimersByTimeAsync(1000);
    protocol.detectChanges();
    const cards = [...(protocol.nativeElement as HTMLElement).querySelectorAll('.card-title, time-span')];
    return cards.map(({ textContent }) => textContent.trim().replace(/\s+/g, ' '));
  }

  it('has the newest day first, a night under the day on which it began, and the running time once', async () => {
    const running = new WorkTimeTrack({ start: local(5, 8) });
    protocol.componentRef.setInput('timeTrack', running);
    // The server's list has the time since 08:00 as well; fetched entries without an end are left
    // out, so it appears once.
    protocol.componentRef.setInput('fnFetch', () =>
      Promise.resolve([
        new WorkTimeTrack({ start: local(3, 23, 30), end: local(4, 0, 45) }),
        new WorkTimeTrack({ start: local(4, 6), end: local(4, 7) }),
        new WorkTimeTrack({ start: local(5, 8) }),
        new WorkTimeTrack({ start: local(5, 6), end: local(5, 7) }),
      ]),
    );
    expect(await lines()).toEqual([
      'Thursday, Mar 5, 2026',
      '08:00 - Active',
      '06:00 - 07:00',
      'Wednesday, Mar 4, 2026',
      '06:00 - 07:00',
      'Tuesday, Mar 3, 2026',
      '23:30 (Tu 3rd Mar) - 00:45 (We 4th Mar)',
    ]);

    // The list holds this very object, so its end shows there without another fetch.
    running.stop();
    protocol.componentRef.setInput('timeTrack', null);
    protocol.componentRef.setInput('timeTrack', new WorkTimeTrack());
    expect((await lines()).slice(0, 4)).toEqual([
      'Thursday, Mar 5, 2026',
      '10:00 - Active',
      '08:00 - 10:00',
      '06:00 - 07:00',
    ]);
    // It never ran, as the server says.
    protocol.componentRef.setInput('timeTrack', null);
    // The time from 10:00 got no end, so it is dropped when the input changes, and the line below
    // the day is the ended one again.
    expect((await lines())[1]).toBe('08:00 - 10:00');
  });
});
