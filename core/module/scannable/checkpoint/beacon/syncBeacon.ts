import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import * as _ from 'core/utils/_';

type Fields = Record<string, unknown>;

/** Gives a beacon that was heard what the server knows of it, without touching its signal. */
export function syncBeacon(known: Beacon, heard: Beacon): void {
  if (!known.registered) return;
  heard.registered = true;
  const [from, to] = [known, heard] as unknown as [Fields, Fields];
  for (const [name, value] of Object.entries(from)) if (!_.isDefined(to[name])) to[name] = value;
  const { workTimeTrack, zoneTimeTrack, functions, rssiThreshold, hasTimeTracking } = known;
  Object.assign(heard, { workTimeTrack, zoneTimeTrack, functions, rssiThreshold, hasTimeTracking });
}
