/** Regressions over measured walks: the share of the accuracy circle, in percent, that a fence of a radius asks for … */
const SHARE_BY_RADIUS = [2.244886, 3.087395, -0.4143393, 0.02377771, -0.0005620232, 0.00000486178];
/** … and how many times as much where the position is that exact. */
const FACTOR_BY_ACCURACY = [4.008658, -0.2549423, 0.004848485, 0.00003535354, -7.575758e-7];

const LARGE_RADIUS = 50;
const POOR_ACCURACY = 60;
const POOR_FACTOR = 4;

/** Whether a position counts as a visit. Lengths in metres; `share` of its accuracy circle lies inside the fence. */
export function isVisited(radius: number, accuracy: number, share: number, isInVehicle: boolean): boolean {
  const needed = radius > LARGE_RADIUS ? 100 : polynomial(SHARE_BY_RADIUS, radius);
  const factor = accuracy > POOR_ACCURACY ? POOR_FACTOR : polynomial(FACTOR_BY_ACCURACY, accuracy);
  return share >= Math.min(100, needed * (isInVehicle ? 1 : factor));
}

function polynomial(coefficients: readonly number[], x: number): number {
  return coefficients.reduce((sum, coefficient, power) => sum + coefficient * x ** power, 0);
}
