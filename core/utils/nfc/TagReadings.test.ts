import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { TagReadings } from 'core/utils/nfc/TagReadings';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** Of each reading: the seconds since the one before, and whether somebody has touched the screen meanwhile. */
type Readings = [seconds: number, isTouched?: boolean][];

it.each<[string, Readings, times: number]>([
  ['that the phone lies on', [[0], [2.5], [9], [2.5]], 1],
  ['that the phone lies on while somebody uses it', [[0], [2.5, true], [2.5], [2.5, true], [4], [1, true]], 1],
  ['that is held to the phone again after a touch', [[0], [1], [4, true], [1], [4, true]], 3],
  ['that is visited twice', [[0], [11]], 2],
])('A tag %s counts as often as somebody means it', (_what, readings, times) => {
  const [tags, hooks] = [TestBed.inject(TagReadings), TestBed.inject(HookService)];
  const counted = [{}, {}].map((clock) => ({ clock, times: 0 }));
  for (const [seconds, isTouched] of readings) {
    vi.advanceTimersByTime(seconds * 500);
    if (isTouched) hooks.execute('SCREEN_TOUCHED');
    vi.advanceTimersByTime(seconds * 500);
    tags.note('04A1');
    for (const one of counted) if (!tags.isRepetition('04A1', one.clock)) one.times++;
  }
  expect(counted.map((one) => one.times)).toEqual([times, times]);
});
