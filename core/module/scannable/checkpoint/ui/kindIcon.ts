/*
 * Picks the icon name for a checkpoint by its class, and registers the icons it can name.
 */
import { addIcons } from 'ionicons';
import { bluetoothOutline, locationOutline, radioOutline } from 'ionicons/icons';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';

addIcons({ bluetoothOutline, locationOutline, radioOutline });

/** Tells how a checkpoint is scanned. */
export function kindIcon(checkpoint: CheckPoint | undefined): string {
  if (checkpoint instanceof Beacon) return 'bluetooth-outline';
  // Everything else ends at the radio icon, also `undefined`, since `instanceof` is false for it.
  return checkpoint instanceof CircularGeoFence ? 'location-outline' : 'radio-outline';
}
