import { Injectable, inject } from '@angular/core';
import { FileDAO } from 'core/module/file/FileDAO';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { JobCaseDAO } from 'core/module/task/job/JobCaseDAO';
import { JobDAO } from 'core/module/task/job/JobDAO';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TourDAO } from 'core/module/task/tour/TourDAO';
import { UnsentWalks } from 'core/module/task/tour/UnsentWalks';
import { ZoneTimeTrackDAO } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackDAO';
import type { Zone } from 'core/module/zone/Zone';
import type { ZoneRecord } from 'core/module/zone/ZoneRecord';
import { TimerService } from 'core/utils/timer/TimerService';

/** Hands each part of a site to the class that knows it. */
@Injectable({ providedIn: 'root' })
export class ZoneMapper {
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly files = inject(FileDAO);
  private readonly incidents = inject(IncidentDAO);
  private readonly jobCases = inject(JobCaseDAO);
  private readonly jobs = inject(JobDAO);
  private readonly keys = inject(KeyDAO);
  private readonly timers = inject(TimerService);
  private readonly times = inject(ZoneTimeTrackDAO);
  private readonly tourCases = inject(TourCaseDAO);
  private readonly tours = inject(TourDAO);
  private readonly walks = inject(UnsentWalks);

  /** Before `map`, which cannot wait. */
  async prepare(record: ZoneRecord): Promise<void> {
    await Promise.all([this.jobCases.recogniseOpenForms(record), this.walks.complete(record)]);
  }

  map(zone: Zone, record: ZoneRecord): void {
    this.timers.together(() => this.fill(zone, record));
  }

  /** The order matters: tours lead to checkpoints, and all of them share their jobs. */
  private fill(zone: Zone, record: ZoneRecord): void {
    zone.jobs = this.jobs.mapJobsOfZone(record, zone);
    const jobsOf = new Map(record.checkpoints?.map(({ id, jobs }) => [id, jobs]));
    const checkpoints = record.checkpoints?.map(({ jobs: _jobs, ...checkpoint }) => checkpoint);
    zone.checkpoints = this.checkpoints.mapCheckPointsOfZone({ checkpoints }, zone);
    for (const checkpoint of zone.checkpoints) {
      checkpoint.jobs = this.jobs.mapCheckPointJobsOfZone(zone, checkpoint, jobsOf.get(checkpoint.id));
    }
    zone.tours = this.tours.mapTours(zone, record);
    this.jobCases.mapJobCasesOfZone(zone, record);
    zone.tours.cases = this.tourCases.mapTourCases(zone, record);
    this.keys.mapKeysOfZone(zone);
    zone.files = this.files.mapZoneFiles(record.files);
    zone.timeTrack = this.times.mapTimeOfZone(zone.id, record.timetrack);
    zone.incidentTypes = this.incidents.map(record.occurrencetypes ?? [], zone);
  }
}
