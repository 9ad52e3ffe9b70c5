import { LocationTools } from 'core/utils/geolocation/LocationTools';

const tools = new LocationTools();
const at = (latitude: number, longitude: number) => ({ latitude, longitude });

it.each([
  [at(0, 0), at(1, 0), 111_194.93],
  [at(60, 0), at(60, 1), 55_596.93],
  [at(51.3, 9.5), at(51.3, 9.5), 0],
])('from %o to %o it is %d m', (from, to, metres) => {
  expect(tools.distanceInMeter(from, to)).toBeCloseTo(metres, 1);
});

it.each([
  { circles: 'overlap', radii: [10, 10], distance: 10, shared: 122.84 },
  { circles: 'just touch', radii: [10, 10], distance: 20, shared: 0 },
  { circles: 'lie apart', radii: [10, 10], distance: 20.1, shared: 0 },
  { circles: 'touch from inside', radii: [30, 10], distance: 20, shared: 314.16 },
  { circles: 'of different size overlap', radii: [20, 50], distance: 40, shared: 969.92 },
  { circles: 'lie on each other', radii: [10, 10], distance: 0, shared: 314.16 },
])('two circles that $circles share $shared m²', ({ radii: [a, b], distance, shared }) => {
  expect(tools.intersection(a, b, distance)).toBeCloseTo(shared, 2);
  expect(tools.intersection(b, a, distance)).toBeCloseTo(shared, 2);
});
