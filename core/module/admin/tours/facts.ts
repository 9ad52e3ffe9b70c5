/*
 * Turns a tour or a tour point into labelled facts for a list. Each of the two has its own
 * builder, which fixes the order of the entries and translates what is stored as a flag. Private
 * helpers choose the form of a checkpoint, blank out texts without content and round numbers.
 */
import { fact, type Fact } from 'core/utils/lists/FactList';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { label, translate, type KeyOrText } from 'core/utils/translation/translate';

/** Less than a step. */
const DECIMALS_OF_DEGREES = 6;

export function tourFacts({ name, description, requiredFlexibleOrder, assignment }: Tour): Fact[] {
  // Two lines under one label: the state of the setting, then an explanation that is the same for
  // both states.
  const order = [requiredFlexibleOrder ? 'ACTIVATED' : 'DEACTIVATED', 'EXTENDED_ORDER_INFO'] as const;
  return [
    fact('NAME', name),
    fact('DESCRIPTION', description),
    { label: 'EXTENDED_ORDER', lines: order.map((key) => ({ text: translate(key) })) },
    { label: 'VISIBLE_IN_ZONES', lines: assignment.zones.map((zone) => ({ text: zone.name ?? '' })) },
  ];
}

export function tourPointFacts(point: TourPoint): Fact[] {
  const { checkpoint, name, description, directions } = point;
  // A point without a checkpoint gets no entry for it, so the name comes first.
  return [
    ...(checkpoint ? [checkpointFact(checkpoint)] : []),
    fact('NAME', name),
    fact('DESCRIPTION', worthShowing(description)),
    fact('EXTENDED_ORDER', translate(orderOf(point))),
    fact('NAV_NEXT', worthShowing(directions.next)),
    fact('NAV_PREVIOUS', worthShowing(directions.previous)),
  ];
}

/** Whether a guard may visit the point out of order. */
export function orderOf({ flexibleOrder }: TourPoint): KeyOrText {
  return flexibleOrder ? 'ORDER_FLEXIBLE' : 'ORDER_MANDATORY';
}

function checkpointFact(checkpoint: CheckPoint): Fact {
  if (checkpoint instanceof CircularGeoFence) {
    // A missing value becomes NaN, which passes through the rounding and shows as NaN, where
    // undefined would throw at toFixed().
    const { latitude = NaN, longitude = NaN, radius = NaN } = checkpoint;
    const lines = [
      `${label('LATITUDE')} ${rounded(latitude, DECIMALS_OF_DEGREES)}`,
      `${label('LONGITUDE')} ${rounded(longitude, DECIMALS_OF_DEGREES)}`,
      `${label('RADIUS')} ${rounded(radius, 1)} m`,
    ];
    return { label: 'GPS_ENTRY', lines: lines.map((text) => ({ text })) };
  }
  // Whatever is neither a geofence nor a beacon is labelled as a tag.
  return fact(checkpoint instanceof Beacon ? 'BEACON' : 'TAG_ID_SHORT', checkpoint.classifier);
}

/** A single character is what the office types where it must not leave a field empty. */
function worthShowing(text: string | undefined): string | undefined {
  // A "-" gives undefined, just as an empty text does, while "Up" is kept.
  return text && text.length > 1 ? text : undefined;
}

function rounded(value: number, decimals: number): number {
  // Going back to a number drops the zeros that toFixed() pads with: 51.3069 becomes "51.306900"
  // and then 51.3069 again.
  return Number(value.toFixed(decimals));
}
