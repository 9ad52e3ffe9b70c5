import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { User } from 'core/module/user/User';
import type { UserRecord } from 'core/module/user/UserRecord';

/** Whatever can be scanned, as the server sends it. */
export interface ScannableRecord {
  id?: number;
  /** One of `ScannableType`; nothing for an identity card. */
  type?: string;
  /** What a scanner reads. `identifier` wins. */
  tagId?: string | null;
  identifier?: string | null;
  name?: string;
  description?: string;
  /** Scans are sent with the position: the server's name of it, and ours. */
  caseWithGPS?: boolean | null;
  trackLocation?: boolean | null;
  /** The tag is also the identity card of this user. */
  authCard?: { user?: UserRecord } | null;
  customer?: { id?: number; name?: string; zone?: { id?: number; name?: string } } | null;
  /** What a scan does: `az` is the work time, `oz` the time on the site. */
  actions?: { azStart?: boolean; azEnd?: boolean; ozStart?: boolean; ozEnd?: boolean; logout?: boolean } | null;
  markedForReplacement?: { user?: Partial<User>; created?: string; remarks?: string } | null;

  /** Of a geofence, in degrees and metres. */
  latitude?: number;
  longitude?: number;
  radius?: number;

  /** Of a beacon. */
  info?: { mac?: string; serial?: string } | null;
  signalThreshold?: number | null;
  /** Absent means yes. */
  macAddressKnown?: boolean;
  hasJobs?: boolean;
  zone?: { id: number; name: string };

  /** Of a key. */
  deliverable_to_everyone?: boolean;

  /** Set by the app before a record is mapped. */
  parent?: Place;
  jobs?: TaskBucket | true;
}
