import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import type { RunningTimeRecord } from 'core/module/timetrack/WorkTimeTrackBroker';
import { DAO } from 'core/utils/http/DAO';

/** Base of the classes that load clocked time. */
export abstract class TimeTrackDAO extends DAO {
  /** The time that runs, or null. */
  mapSingle(record: RunningTimeRecord | null | undefined): WorkTimeTrack | null {
    if (!record?.since) return null;
    const breaks = record.breaks?.map(({ start, end }) => new TimeBreak({ start, end: end ?? undefined }));
    return new WorkTimeTrack({ id: record.id, start: record.since, breaks });
  }
}
