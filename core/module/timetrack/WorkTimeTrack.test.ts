/*
 * Checks how WorkTimeTrack counts its durations and moves between running, paused and ended, and
 * how WorkTimeTrackDAO builds it from server records. The clock is frozen at 10:00 UTC and moves
 * only when a test advances it, so the expected durations follow from the written times alone.
 */
import { TestBed } from '@angular/core/testing';
import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { service } from 'core/utils/service';

const MINUTE = 60_000;
const at = (time: string) => `2026-03-02T${time}Z`;

describe('Clocked time', () => {
  beforeEach(() => {
    vi.useFakeTimers({ now: new Date(at('10:00:00')) });
    // The mapping asks nothing of the user, so an empty object will do.
    TestBed.configureTestingModule({ providers: [{ provide: UserDAO, useValue: {} }] });
  });
  afterEach(() => vi.useRealTimers());

  it('is counted without its breaks, an open one up to now', () => {
    const breaks = [
      new TimeBreak({ start: at('08:00:00'), end: at('08:15:00') }),
      new TimeBreak({ start: at('09:55:00') }),
    ];
    // 06:00 to 10:00 is 240 minutes, less 15 for the closed break and 5 for the one open since
    // 09:55.
    const track = new WorkTimeTrack({ start: at('06:00:00'), breaks });
    expect(track).toMatchObject({ paused: true, breakDuration: 20 * MINUTE, durationWithoutBreaks: 220 * MINUTE });
    // The span and its open break both grow by this minute, so 241 less 21 is 220 again.
    vi.advanceTimersByTime(MINUTE);
    track.updateWorkTimeDuration();
    expect(track.durationWithoutBreaks).toBe(220 * MINUTE);
  });

  // The worked time is rounded in whole seconds: 149.4 gives 149, and 149.5 goes up to 150.
  it.each([
    ['02:29.400', 149_000],
    ['02:29.500', 150_000],
  ])('of %s is rounded to the second', (end, ms) => {
    expect(new WorkTimeTrack({ start: at('06:00:00'), end: at(`06:${end}`) }).durationWithoutBreaks).toBe(ms);
  });

  it('stands still between pause and resume', () => {
    const track = new WorkTimeTrack({ start: at('08:00:00') });
    expect(() => track.resume()).toThrow('Not paused');
    track.pause();
    expect(() => track.pause()).toThrow('Already paused');
    vi.advanceTimersByTime(5 * MINUTE);
    track.resume();
    vi.advanceTimersByTime(MINUTE);
    track.updateWorkTimeDuration();
    // 08:00 to 10:06 is 126 minutes, less the 5 of the break.
    expect(track).toMatchObject({ paused: false, breakDuration: 5 * MINUTE, durationWithoutBreaks: 121 * MINUTE });
    // The refused second pause threw before it could add a break.
    expect(track.breaks).toHaveLength(1);
  });

  it('that ends while paused leaves the break open', () => {
    const track = new WorkTimeTrack({ start: at('08:00:00') });
    track.pause();
    track.stop();
    expect(track).toMatchObject({ end: at('10:00:00.000'), paused: true });
    // stop ends the span only, so paused stays true.
    expect(track.breaks![0].end).toBeUndefined();
  });

  it('of earlier days comes with its shifts', () => {
    const [over, running] = service(WorkTimeTrackDAO).map([
      {
        id: 1,
        track: { start: at('06:00:00'), end: at('08:00:00') },
        breaks: [{ start: at('07:00:00'), end: at('07:30:00') }],
        shiftCases: [{ id: 9, name: 'Early' }, null],
      },
      { id: 2, track: { start: at('09:00:00'), end: null }, breaks: [{ start: at('09:50:00'), end: null }] },
    ]);
    // 120 minutes less 30 of break; the null among the shifts is dropped.
    expect(over).toMatchObject({ id: 1, durationWithoutBreaks: 90 * MINUTE, paused: false });
    expect(over.shiftCases).toEqual([{ id: 9, shift: { name: 'Early' } }]);
    // 60 minutes less the 10 since 09:50; missing shifts become an empty list.
    expect(running).toMatchObject({ id: 2, paused: true, durationWithoutBreaks: 50 * MINUTE, shiftCases: [] });
  });

  it('comes from the server only while it runs', () => {
    const times = service(WorkTimeTrackDAO);
    expect(times.mapSingle(null)).toBeNull();
    expect(times.mapSingle({ id: 3 })).toBeNull();
    const open = { start: at('09:00:00'), end: null };
    expect(times.mapSingle({ id: 3, since: at('08:00:00'), breaks: [open] })).toMatchObject({ id: 3, paused: true });
    expect(times.mapSingle({ id: 3, since: at('08:00:00'), breaks: [] })!.breaks).toBeUndefined();
  });
});
