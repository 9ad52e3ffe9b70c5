import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import * as _ from 'core/utils/_';

/** First those that no site has yet. Each group keeps its order. */
export function orderByFetched<T extends Pick<Beacon, 'id'>>(beacons: readonly T[] | undefined): T[] | undefined {
  return beacons && _.partition(beacons, ({ id }) => !_.isDefined(id)).flat();
}
