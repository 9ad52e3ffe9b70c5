import { DebugStorageService } from 'core/module/debug/DebugStorageService';
import { AccessCard } from 'core/module/scannable/AccessCard';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Key } from 'core/module/scannable/key/Key';
import { KeyRing } from 'core/module/scannable/key/KeyRing';
import type { Scannable } from 'core/module/scannable/Scannable';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { ScannableType } from 'core/module/scannable/ScannableType';
import { User } from 'core/module/user/User';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';

/** The one way from the server's records to whatever can be scanned; nothing for a type that the app does not know. */
export function mapScannable(record: ScannableRecord): Scannable | undefined {
  const classifier = record.identifier ?? record.tagId ?? undefined;
  const owner = record.authCard?.user;
  const accessCard = owner && new AccessCard({ user: owner, classifier });
  switch (record.type) {
    case undefined:
      return accessCard;
    case ScannableType.KEY:
    case ScannableType.KEY_RING: {
      const KeyClass = record.type === ScannableType.KEY ? Key : KeyRing;
      const trackLocation = (record.caseWithGPS ?? record.trackLocation) || undefined;
      const transferable = record.deliverable_to_everyone;
      return new KeyClass({ ...(record as object), classifier, trackLocation, ...(transferable && { transferable }) });
    }
    case ScannableType.TAG: {
      const tag = new Tag({ ...checkpointFields(record), classifier, accessCard });
      service(DebugStorageService).saveTag(tag);
      return tag;
    }
    case ScannableType.BEACON:
      return new Beacon({ ...checkpointFields(record), classifier, ...beaconFields(record) });
    case ScannableType.GEO_FENCE: {
      const { latitude, longitude, radius } = record;
      const fields = { ...checkpointFields(record), trackLocation: undefined };
      return new CircularGeoFence({ ...fields, classifier, latitude, longitude, radius });
    }
    default:
      return undefined;
  }
}

function checkpointFields(record: ScannableRecord): Partial<CheckPoint> {
  const { id, name, description, customer, actions, jobs, markedForReplacement: marked } = record;
  const parent = customer?.zone
    ? { id: customer.zone.id, name: customer.zone.name, parent: { id: customer.id, name: customer.name } }
    : record.parent;
  return {
    id,
    name,
    description,
    parent,
    jobs,
    trackLocation: record.caseWithGPS ?? record.trackLocation ?? parent?.caseLocationTrack?.scan,
    ...(actions && {
      workTimeTrack: { start: !!actions.azStart, stop: !!actions.azEnd },
      zoneTimeTrack: { start: !!actions.ozStart, stop: !!actions.ozEnd },
      functions: { logout: !!actions.logout },
    }),
    ...(marked && { markedForReplacement: { ...marked, user: new User(marked.user) } }),
  };
}

function beaconFields({ info, signalThreshold, macAddressKnown, zone }: ScannableRecord): Partial<Beacon> {
  const { mac, serial } = info ?? {};
  return {
    registered: macAddressKnown !== false,
    rssiThreshold: signalThreshold,
    ...(zone && { parent: zone }),
    // What an advertisement tells: an iPhone hides the address.
    ...((mac || serial) && { mac, serial, classifier: service(Platform).isAndroid ? mac : serial }),
  };
}
