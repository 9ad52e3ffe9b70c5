/*
 * Gives the speedometer walks of ten points that differ in target times, duration and visited
 * points, and checks that exactly the expected flags are raised. At 375 s and a mean target of 750
 * s five points are due: 6 are tolerated, 7 are too many.
 */
import { Tour } from 'core/module/task/tour/Tour';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourSpeedometer } from 'core/module/task/tour/TourSpeedometer';

const MIN = 600;
const MAX = 900;

/** Ten points, as in a tour of 750 s: one every 75 s. */
it.each([
  [MIN, MAX, 375, 3, 'speedup'],
  [MIN, MAX, 375, 6, ''],
  [MIN, MAX, 375, 7, 'slowdown'],
  [MIN, MAX, 600, 8, 'minExceeded'],
  [MIN, MAX, 900, 9, 'speedup minExceeded maxExceeded'],
  [MIN, MAX, 900, 10, ''],
  [MIN, undefined, 540, 1, ''],
  [MIN, undefined, 60, 5, 'slowdown'],
  [undefined, MAX, 60, 5, ''],
  [undefined, MAX, 540, 1, 'speedup'],
  [undefined, undefined, 60, 5, ''],
])('between %s and %s seconds, after %s s with %i points, a walk is told: %s', (min, max, seconds, visited, flags) => {
  const tourPointCases = Array.from({ length: 10 }, (_, index) => new TourPointCase({ visited: index < visited }));
  const task = new Tour({ id: 1, targetTime: { min: { sec: min }, max: { sec: max } } });
  const tourCase = new TourCase({ task, tourPointCases, duration: seconds * 1000 });
  const { speedometer } = new TourSpeedometer().update(tourCase);
  // The deviation is a number or undefined, so only the flags pass.
  const raised = Object.entries(speedometer).filter(([, value]) => value === true);
  // An empty text splits into one empty name, which the filter drops.
  expect(raised.map(([name]) => name).sort()).toEqual(flags.split(' ').filter(Boolean).sort());
});
