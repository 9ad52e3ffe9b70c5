import type { FileRecord } from 'core/module/file/FileRecord';
import type { IncidentTypeRecord } from 'core/module/incident/IncidentTypeRecord';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import type { JobCaseRecord, JobRecord } from 'core/module/task/job/JobRecord';
import type { TourCaseRecord } from 'core/module/task/tour/TourCaseBroker';
import type { ToursRecord } from 'core/module/task/tour/TourRecord';
import type { RunningTimeRecord } from 'core/module/timetrack/TimeTrackRecord';
import type { Contact } from 'core/module/zone/Contact';

/** A site in the list of the user's sites. */
export interface ZoneSummary {
  id: number;
  name?: string;
  street?: string;
  city?: string;
  zip?: string;
  customerName?: string;
}

/** A site with everything in it. */
export interface ZoneRecord extends Omit<ZoneSummary, 'customerName'> {
  description?: string;
  customer?: { id?: number; name?: string };
  gpsSettings?: { incident?: boolean; job?: boolean; key?: boolean; scan?: boolean };
  /** Before there were `gpsSettings`: incidents are sent with the position. */
  caseWithGPS?: boolean;
  jobs?: JobRecord[];
  checkpoints?: (Omit<ScannableRecord, 'jobs'> & { jobs?: JobRecord[] })[];
  tours?: ToursRecord;
  /** Open forms. */
  jobcases?: JobCaseRecord[] | null;
  tourcases?: TourCaseRecord[] | null;
  keys?: KeyRecord[] | null;
  files?: FileRecord[] | null;
  timetrack?: RunningTimeRecord | null;
  occurrencetypes?: IncidentTypeRecord[] | null;
  contacts?: Contact[] | null;
}
