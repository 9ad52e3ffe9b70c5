import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { SoundSettingsUserStorage } from 'core/module/settings/SoundSettingsUserStorage';
import type { Job } from 'core/module/task/job/Job';
import { JOB_HEADINGS } from 'core/module/task/job/jobHeadings';
import { TaskBucket } from 'core/module/task/TaskBucket';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import * as _ from 'core/utils/_';
import { AudioService } from 'core/utils/audio/AudioService';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';

/** The tour that is walked, and the site that the guard has come to. */
export interface TourPlace {
  tour?: Tour;
  zone?: Zone;
}

/** While one of these is open somebody is writing. */
const WRITING = [
  State.ZONE_TOUR_FORM,
  State.ZONE_TOUR_JOB_FORM,
  State.ZONE_TOUR_INCIDENT,
  State.ZONE_TOUR_INCIDENT_FORM,
];

/** Leads a guard on tour to the jobs that wait on his way. */
@Injectable({ providedIn: 'root' })
export class TourJobs {
  private readonly audio = inject(AudioService);
  private readonly device = inject(DeviceDAO);
  private readonly sounds = inject(SoundSettingsUserStorage);
  private readonly states = inject(StateService);
  private readonly zones = inject(ZoneDAO);

  /** After a scan. Tells whether another screen is opening. */
  jump({ tour, zone }: TourPlace, { tourPoint }: TourPointCase): boolean {
    const checkpoint = tourPoint?.checkpoint;
    const bucket = checkpoint?.jobs;
    if (!(bucket instanceof TaskBucket)) return false;
    bucket.update(); // a window may have opened since
    const jobs = bucket.available.all as Job[];
    if (!jobs.length) return false;

    if (this.sounds.isJobSoundEnabled()) void this.audio.play(this.audio.SOUNDS.BEEP2);
    if (WRITING.some((screen) => this.states.is(screen))) return false;
    const [job] = jobs;
    const isOnlyForm = jobs.length === 1 && !!job.form && !bucket.cases.length;
    if (isOnlyForm && this.device.getSettings()?.hasFormsModule) {
      const ids = { zoneId: zone?.id, tourId: tour?.id, formId: job.form!.id };
      void this.states.go(State.ZONE_TOUR_FORM, { ...ids, job, zone, checkpoint, tourPoint });
    } else {
      this.openOfPoint({ tour, zone }, tourPoint!);
    }
    return true;
  }

  /** What is done there belongs to this point, wherever the guard goes meanwhile. */
  openOfPoint(place: TourPlace, tourPoint: TourPoint): void {
    const { checkpoint, name } = tourPoint;
    const jobs = checkpoint?.jobs;
    if (!(jobs instanceof TaskBucket)) return;
    label(jobs, { type: 'CheckPoint', name, ...JOB_HEADINGS });
    this.open(place, { checkpoint, tourPoint, jobs: [jobs] });
  }

  /** Those of the site where the guard is, and of the others on his way: there he first has to scan something. */
  openAll({ tour, zone }: TourPlace, job?: Job): void {
    const buckets: TaskBucket[] = [];
    if (zone?.jobs) buckets.push(label(zone.jobs, { type: 'Zone', ...JOB_HEADINGS }));
    for (const { checkpoint } of tour?.tourpoints ?? []) {
      const other = checkpoint?.parent as Zone | undefined;
      if (!other?.jobs || other.id === zone?.id || buckets.includes(other.jobs)) continue;
      const disabledText = 'TOUR_POINT_SHOULD_BE_SCANNED_OF_GIVEN_ZONE';
      buckets.push(label(other.jobs, { type: 'Zone', name: other.name, disabledText }));
    }
    this.open({ tour, zone }, { jobs: buckets, jobId: job?.id });
  }

  private open({ tour, zone }: TourPlace, params: object): void {
    const zoneId = this.zones.getCurrent()?.id;
    void this.states.go(State.ZONE_TOUR_JOBS, { zoneId, tourId: tour?.id, zone, ..._.pickBy(params, _.isDefined) });
  }
}

function label(bucket: TaskBucket, texts: Partial<TaskBucket['label']>): TaskBucket {
  bucket.disabled = !!texts.disabledText;
  bucket.label = { ...texts };
  return bucket;
}
