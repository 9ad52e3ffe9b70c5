import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { WorkTimeTrackDAO } from 'core/module/timetrack/WorkTimeTrackDAO';
import { service } from 'core/utils/service';

const MINUTE = 60_000;
const at = (time: string) => `2026-03-02T${time}Z`;

describe('Clocked time', () => {
  beforeEach(() => vi.useFakeTimers({ now: new Date(at('10:00:00')) }));
  afterEach(() => vi.useRealTimers());

  it('is counted without its breaks, an open one up to now', () => {
    const breaks = [
      new TimeBreak({ start: at('08:00:00'), end: at('08:15:00') }),
      new TimeBreak({ start: at('09:55:00') }),
    ];
    const track = new WorkTimeTrack({ start: at('06:00:00'), breaks });
    expect(track).toMatchObject({ paused: true, breakDuration: 20 * MINUTE, durationWithoutBreaks: 220 * MINUTE });
    vi.advanceTimersByTime(MINUTE);
    track.updateWorkTimeDuration();
    expect(track.durationWithoutBreaks).toBe(220 * MINUTE);
  });

  it.each([
    ['02:29.400', 149_000],
    ['02:29.500', 150_000],
  ])('of %s is rounded to the second', (end, ms) => {
    expect(new WorkTimeTrack({ start: at('06:00:00'), end: at(`06:${end}`) }).durationWithoutBreaks).toBe(ms);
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
