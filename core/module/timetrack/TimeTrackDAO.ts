/*
 * Turns the server's records of clocked time into WorkTimeTrack objects, for a list of entries or
 * for the one that runs. Both ways build their breaks through breaksOf, and a null end becomes
 * undefined on the way.
 */
import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import type { RunningTimeRecord, TimeTrackRecord } from 'core/module/timetrack/TimeTrackRecord';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import * as _ from 'core/utils/_';
import { DAO } from 'core/utils/http/DAO';

/** Base of the classes that load clocked time. */
export abstract class TimeTrackDAO extends DAO {
  map(records: readonly TimeTrackRecord[]): WorkTimeTrack[] {
    return records.map(({ id, track, breaks, shiftCases }) => {
      const worked = _.removeNil(shiftCases).map((one) => ({ id: one.id, shift: { name: one.name } }));
      const { start, end } = track;
      return new WorkTimeTrack({ id, start, end: end ?? undefined, breaks: breaksOf(breaks), shiftCases: worked });
    });
  }

  /** The time that runs, or null. */
  mapSingle(record: RunningTimeRecord | null | undefined): WorkTimeTrack | null {
    // An id alone does not make a running time: { id: 3 } gives null.
    if (!record?.since) return null;
    return new WorkTimeTrack({ id: record.id, start: record.since, breaks: breaksOf(record.breaks) });
  }
}

/**
 * Null or missing breaks give undefined; an empty list stays one here, and WorkTimeTrack drops it
 * when it works out its durations.
 */
function breaksOf(records: RunningTimeRecord['breaks']): TimeBreak[] | undefined {
  return records?.map(({ start, end }) => new TimeBreak({ start, end: end ?? undefined }));
}
