import type { File } from 'core/module/file/File';
import type { IncidentType } from 'core/module/incident/IncidentType';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { TourCaseRecord } from 'core/module/task/tour/TourCaseBroker';
import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import type { Contact } from 'core/module/zone/Contact';
import type { Customer } from 'core/module/zone/Customer';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A customer's site, with everything that is done there. */
export class Zone extends Model {
  id?: number;
  name?: string;
  description?: string;
  street?: string;
  city?: string;
  zip?: string;
  /** The time that runs here; null when none does. */
  timeTrack?: WorkTimeTrack | null;
  /** In a list of sites only its name. */
  parent?: Customer | Pick<Customer, 'id' | 'name'>;
  /** Its `cases` are the latest walks. */
  tours?: TaskBucket;
  jobs?: TaskBucket;
  checkpoints: CheckPoint[] = [];
  files?: File[] = [];
  /** As they came. */
  tourcases: TourCaseRecord[] = [];
  keys: KeyRecord[] = [];
  incidentTypes: IncidentType[] = [];
  contacts: Contact[] = [];
  /** What is sent with the position. */
  caseLocationTrack: { incident?: boolean; job?: boolean; key?: boolean; scan?: boolean } = {
    incident: undefined,
    job: undefined,
    key: undefined,
    scan: undefined,
  };
  /** The parameters of the site's screens, by screen name. */
  _state: Record<string, Record<string, unknown> | undefined> = {};
  /** What is open here: `tourcase`, `jobcase` and `incident`. */
  _cases: Record<string, Model | undefined> = {};

  constructor(parameters?: Partial<Zone>, serialized?: boolean) {
    super(SerializerMapping.Zone);
    this.construct(parameters, serialized);
  }
}
