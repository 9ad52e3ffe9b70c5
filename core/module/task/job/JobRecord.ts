import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { OccurrenceRecord } from 'core/module/schedule/OccurrenceRecord';
import type { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import type { FormCaseRecord } from 'core/module/task/form/FormCaseRecord';
import type { FormRecord } from 'core/module/task/form/FormRecord';
import type { UserRecord } from 'core/module/user/UserRecord';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** A job as the server sends it. */
export interface JobRecord {
  id: number;
  name?: string;
  description?: string;
  always_required?: boolean;
  /** Only the first one counts. */
  forms?: FormRecord[] | null;
  scheduleRules?: Partial<ScheduleRule>[] | null;
  occurrences?: OccurrenceRecord[] | null;
  assignment?: { zones?: Place[]; checkpoints?: Place[] };
}

/** A form that was begun and not finished, as a site brings it. */
export interface JobCaseRecord {
  id: number;
  job: Pick<JobRecord, 'id' | 'name'>;
  zoneId: number;
  /** In UTC, without an offset. */
  created: string;
  formCase: FormCaseRecord;
  user?: UserRecord;
  /** Not sent: of one that was begun on this phone. */
  requestTicket?: RequestTicket;
}

/** A form that was filled in before, with the records that it refers to in their places. */
export interface PreviousJobCase {
  id: number;
  created: string;
  entities: {
    formCase: { formFieldCases?: PreviousFieldCase[] };
    user?: UserRecord;
    zone?: { id: number };
  };
}

interface PreviousFieldCase {
  id: number;
  formfield_id: number;
  type: string;
  /** Of a choice the texts of its answers: one, or a list. */
  value?: string | number | string[] | null;
}
