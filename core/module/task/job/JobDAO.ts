import { Injectable, inject } from '@angular/core';
import type { CheckPoint, Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Occurrence } from 'core/module/schedule/Occurrence';
import { ScheduleDAO } from 'core/module/schedule/ScheduleDAO';
import { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { FormDAO } from 'core/module/task/form/FormDAO';
import { Job } from 'core/module/task/job/Job';
import { JobCase } from 'core/module/task/job/JobCase';
import { JobBroker, type JobMark } from 'core/module/task/job/JobBroker';
import type { JobRecord } from 'core/module/task/job/JobRecord';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { DAO } from 'core/utils/http/DAO';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { ScheduleType } from 'core/utils/timer/ScheduleType';

/** A report that is on its way to the server. */
interface UnsentMark {
  /** In ms since 1970. */
  time: number;
  /** How often the job was done in its window by then. */
  count: number;
}

/** The jobs of sites and checkpoints. */
@Injectable({ providedIn: 'root' })
export class JobDAO extends DAO {
  private readonly broker = inject(JobBroker);
  private readonly forms = inject(FormDAO);
  private readonly history = inject(TaskHistoryStorage);
  private readonly log = inject(Log);
  private readonly schedules = inject(ScheduleDAO);
  private readonly shifts = inject(ShiftDAO);
  private readonly unsent = inject(UnsentChanges);

  /** Without places the job keeps those of the record. Who maps a list asks once for the next shifts. */
  map(record: JobRecord, zones?: Place[], checkpoints?: Place[], nextShifts = this.shifts.getNext()): Job {
    const { id, name, description, forms, always_required: required, scheduleRules, occurrences } = record;
    const assignment = zones || checkpoints ? { zones, checkpoints } : record.assignment;
    const job = new Job({
      id,
      name,
      description,
      required,
      form: forms?.length ? this.forms.map(forms[0]) : undefined,
      assignment: { zones: assignment?.zones ?? [], checkpoints: assignment?.checkpoints ?? [] },
      scheduleType: ScheduleType.ZONE,
      scheduleRules: scheduleRules?.map((rule) => new ScheduleRule(rule)),
      schedule: this.addUnsentMarks(id, this.schedules.mapOccurrences({ id, type: 'jobs' }, occurrences)),
    });
    job.cases = this.history.find(job);
    job.applyShiftCases(nextShifts);
    return job;
  }

  /** A site opens also when its jobs are broken. */
  mapJobsOfZone({ jobs }: { jobs?: JobRecord[] }, zone: Zone): TaskBucket {
    try {
      if (!jobs) throw new Error('No jobs');
      const nextShifts = this.shifts.getNext();
      return new TaskBucket({ tasks: jobs.map((record) => this.map(record, [zone], undefined, nextShifts)) });
    } catch (error) {
      this.log.error('Can not map jobs of zone', error);
      return new TaskBucket();
    }
  }

  /** After those of the site: a job of both is one and the same. */
  mapCheckPointJobsOfZone(zone: Zone, checkpoint: CheckPoint, jobs?: JobRecord[]): TaskBucket | undefined {
    if (!jobs?.length) return undefined;
    try {
      const known = new Map(zone.jobs?.tasks.map((job) => [job.id, job]));
      const nextShifts = this.shifts.getNext();
      const tasks = jobs.map((record) => {
        const job = known.get(record.id);
        if (!job) return this.map(record, undefined, [checkpoint], nextShifts);
        const { checkpoints } = job.assignment;
        if (!checkpoints.some(({ id }) => id === checkpoint.id)) checkpoints.push(checkpoint);
        return job;
      });
      return new TaskBucket({ tasks, disabled: true });
    } catch (error) {
      this.log.error('Can not map jobs of checkpoint', error);
      return undefined;
    }
  }

  /** On the phone at once. Resolves when the report is in the queue. */
  setToDone(job: Job, zone?: Place, checkpoint?: Place, tour?: Tour, tourPoint?: TourPoint): Promise<RequestTicket> {
    job.setToDone();
    return this.keepDone(job, this.broker.setToDone(markOf(job, { zone, checkpoint, tour, tourPoint })));
  }

  setToNotDone(
    job: Job,
    zone: Place | undefined,
    reason: string | undefined,
    notes: string | undefined,
    checkpoint?: Place,
    tour?: Tour,
    tourPoint?: TourPoint,
  ): Promise<RequestTicket> {
    job.setToNotDone(reason, notes);
    const mark = markOf(job, { zone, checkpoint, tour, tourPoint });
    return this.keepDone(job, this.broker.setToNotDone(mark, reason, notes));
  }

  /**
   * What was just done stays done after a restart once its report is safe. An app that was killed before has told
   * nobody: there the job is open again.
   */
  async keepDone(job: Job, report: Promise<RequestTicket>): Promise<RequestTicket> {
    const users = service(CURRENT_USER);
    const userId = users.getCurrent()?.id;
    const mark: UnsentMark = { time: Date.now(), count: job.prevOccurrence?.cases?.length ?? 0 };
    const ticket = await (mark.count ? this.unsent.keep(marksOf(job.id), mark, report) : report);
    const isHisSession = userId !== undefined && users.getCurrent()?.id === userId;
    if (!isHisSession || !ticket.isStored()) return ticket;
    const zones = service(ZoneDAO);
    this.history.add(job);
    void zones.update(job);
    if (job.occurrence) void zones.update(job.occurrence);
    return ticket;
  }

  /** Of a site that is loaded before the server knows of them. Otherwise the guard would do the job again. */
  private addUnsentMarks(id: number, windows: Occurrence[] | undefined): Occurrence[] | undefined {
    for (const { time, count } of this.unsent.putBack(marksOf(id), [] as UnsentMark[])) {
      const age = time - Date.now();
      const window = windows?.find(({ start = 0, end = 0 }) => start <= age && age < end);
      const known = window?.cases?.length ?? 0;
      if (window && count > known) window.cases = Array.from({ length: count }, () => new JobCase());
    }
    return windows;
  }
}

function marksOf(jobId: number | undefined): string {
  return `marks of job ${jobId}`;
}

function markOf(job: Job, { zone, checkpoint, tour, tourPoint }: Record<string, { id?: number } | undefined>): JobMark {
  return {
    jobId: job.id,
    name: job.name,
    // That of the window in which it was done: the job has moved on by now.
    allowedStart: job.prevOccurrence?.calculateAllowedSyncTimestamp(),
    place: {
      zoneId: checkpoint || tourPoint ? undefined : zone?.id,
      checkpointId: tourPoint ? undefined : checkpoint?.id,
      tourId: tour?.id,
      tourpointId: tourPoint?.id,
    },
    attachLocation: !!service(ZoneDAO).getCurrent()?.caseLocationTrack.job,
  };
}
