/*
 * Turns the flags of a checkpoint into icon and text pairs, in the fixed order of one table; flags
 * that are false or undefined leave no entry.
 */
import { addIcons } from 'ionicons';
import { globeOutline, returnUpBackOutline, stopwatchOutline } from 'ionicons/icons';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import type { KeyOrText } from 'core/utils/translation/translate';

// Registered in camel case, the icons are also found by the dashed names used below.
addIcons({ globeOutline, returnUpBackOutline, stopwatchOutline });

export interface Feature {
  icon: string;
  text: KeyOrText;
}

/** What a scan of the checkpoint does. */
export function functionsOf({ functions, workTimeTrack, zoneTimeTrack }: CheckPoint): Feature[] {
  const all: [boolean | undefined, string, KeyOrText][] = [
    [workTimeTrack.start, 'stopwatch-outline', 'FUNCTION_TIMETRACK_WORK_START'],
    [workTimeTrack.stop, 'stopwatch-outline', 'FUNCTION_TIMETRACK_WORK_END'],
    [zoneTimeTrack.start, 'globe-outline', 'FUNCTION_TIMETRACK_ZONE_START'],
    [zoneTimeTrack.stop, 'globe-outline', 'FUNCTION_TIMETRACK_ZONE_END'],
    [functions.logout, 'return-up-back-outline', 'FUNCTION_LOGOUT'],
  ];
  // With only `workTimeTrack.start` and `functions.logout` set, two entries are left, the
  // stopwatch first.
  return all.filter(([isSet]) => isSet).map(([, icon, text]) => ({ icon, text }));
}
