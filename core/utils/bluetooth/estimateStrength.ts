import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';

const MIN_COLLECTION_TIME_IN_MS = 2000;
const AVG_MAX_USED_AMOUNT = 10;
/** Of the readings at each end: signals jump. */
const TRIMMED_SHARE = 0.3;

/** Smooths the signal of a beacon, once it has been heard long enough. */
export function estimateStrength(beacon: Beacon): void {
  const readings = (beacon.rssiHistory ?? []).slice(-AVG_MAX_USED_AMOUNT).map(({ rssi }) => rssi);
  const isKnown = Date.now() - (beacon.discoveryTimestamp ?? 0) > MIN_COLLECTION_TIME_IN_MS;
  if (readings.length > 2 && isKnown) {
    beacon.rssiAvg = getTrimmedArithmeticMean(readings);
    beacon.rssiAvgLength = readings.length;
  }
  beacon.updateRelativeStrength();
}

function getTrimmedArithmeticMean(values: readonly number[]): number {
  const trimmed = Math.floor(TRIMMED_SHARE * values.length);
  const middle = [...values].sort((a, b) => a - b).slice(trimmed, values.length - trimmed);
  const mean = middle.reduce((sum, value) => sum + value, 0) / middle.length;
  return Math.round(mean * 100) / 100;
}
