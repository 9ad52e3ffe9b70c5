import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { isWritingIncident } from 'core/module/incident/isWritingIncident';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { SoundSettingsUserStorage } from 'core/module/settings/SoundSettingsUserStorage';
import type { Job } from 'core/module/task/job/Job';
import { JOB_HEADINGS } from 'core/module/task/job/jobHeadings';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { ZoneTimeTrackService } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackService';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { AudioService } from 'core/utils/audio/AudioService';
import { NotFound } from 'core/utils/errors/$error';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';

/** Leads to what is to be done at a site, and ends the site when the user leaves its screens. */
@Injectable({ providedIn: 'root' })
export class ZoneService {
  private readonly audio = inject(AudioService);
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly device = inject(DeviceDAO);
  private readonly locker = inject(AsyncActionLocker);
  private readonly log = inject(Log);
  private readonly popups = inject(PopupService);
  private readonly siteTime = inject(ZoneTimeTrackService);
  private readonly sounds = inject(SoundSettingsUserStorage);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly zones = inject(ZoneDAO);

  /** After a scan. Whoever records an incident must not lose it to that. */
  async jumpByCheckPoint(scanned: CheckPoint): Promise<void> {
    if (!isWritingIncident()) return this.openCheckPoint(scanned);
    if (this.zones.getCurrent()?.id === scanned.parent?.id) this.clockSiteTime(scanned);
  }

  /** Leads to its jobs or, when it has none, to its site. Rejects when the site does not open. */
  async openCheckPoint(scanned: CheckPoint): Promise<void> {
    const zoneId = scanned.parent?.id;
    const previousId = this.zones.getCurrent()?.id;
    const isElsewhere = previousId !== zoneId;
    let checkpoint: CheckPoint | undefined;
    try {
      const zone = await this.loadZoneByCheckPoint(scanned);
      if (previousId !== undefined && isElsewhere) this.toasts.showShortToast('CHECKPOINT_NOT_FOUND_CHANGE_ZONE');
      if (!zone) return;
      // A site that has been open for hours does not know what was set up there since.
      checkpoint = zone.checkpoints.find(({ id }) => id === scanned.id) ?? scanned;
      await this.jumpToJobs(checkpoint);
    } catch (error) {
      if (!(error instanceof NotFound)) return this.tellFailure(error);
      if (isElsewhere) {
        await this.states.clearCache();
        await this.states.go(State.ZONE, { zoneId });
      }
    }
    if (checkpoint) this.clockSiteTime(checkpoint);
  }

  /** Whoever is led to a certain tour comes with a wait popup that only the next screen ends: it is never refused. */
  openTours(tour?: { id?: number }): void {
    const zoneId = this.zones.getCurrent()?.id;
    const marked = tour && { tourId: tour.id };
    if (zoneId !== undefined) void this.states.go(State.ZONE_TOURS, { zoneId, ...marked }, { fast: !!tour });
  }

  /** Those of the site; the ones of its checkpoints can be read and wait for a scan. A certain job is led to as well. */
  openJobs(job?: { id?: number }): void {
    const zone = this.zones.getCurrent();
    if (!zone) return;
    const buckets: TaskBucket[] = [];
    if (zone.jobs) {
      Object.assign(zone.jobs, { disabled: false, label: { ...JOB_HEADINGS } });
      void this.zones.update(zone.jobs);
      buckets.push(zone.jobs);
    }
    for (const { jobs, name } of zone.checkpoints) {
      if (!(jobs instanceof TaskBucket)) continue;
      Object.assign(jobs, { disabled: true, label: { type: 'CheckPoint', name, disabledText: 'SCAN_NEEDED' } });
      buckets.push(jobs);
    }
    void this.states.go(State.ZONE_JOBS, { zoneId: zone.id, zone, jobId: job?.id, jobs: buckets }, { fast: !!job });
  }

  /** Outside of its screens nobody is at a site. */
  followScreen(name: string): void {
    if (!this.zones.getCurrent() || this.states.isChildStateOf(State.ZONE, name)) return;
    void this.zones.unsetCurrent();
    void this.checkpoints.unsetLastScanned();
  }

  private async loadZoneByCheckPoint({ parent }: CheckPoint): Promise<Zone | undefined> {
    const current = this.zones.getCurrent();
    if (current && current.id === parent?.id) return current;
    return this.locker.load((canceller) => this.zones.get({ id: parent?.id }, canceller), {
      showToastOnLostConnection: true,
      stopProgressOnSuccess: true,
    });
  }

  private async jumpToJobs(checkpoint: CheckPoint): Promise<void> {
    const { jobs: bucket } = checkpoint;
    if (!(bucket instanceof TaskBucket)) throw new NotFound('No jobs here');
    bucket.update(); // A window may have opened since.
    const available = bucket.available.all as Job[];
    if (!available.length && !bucket.cases.length && !(checkpoint instanceof Beacon))
      throw new NotFound('No jobs here');
    if (checkpoint instanceof Tag && this.sounds.isJobSoundEnabled()) void this.audio.play(this.audio.SOUNDS.BEEP2);

    const zone = this.zones.getCurrent();
    const [job] = available;
    const isOnlyForm = available.length === 1 && !!job.form && !job.required && !bucket.cases.length;
    if (isOnlyForm && this.device.getSettings()?.hasFormsModule) {
      await this.states.go(State.ZONE_FORM, { zoneId: zone?.id, formId: job.form!.id, job, zone, checkpoint });
      return;
    }
    Object.assign(bucket, { disabled: false, label: { type: 'CheckPoint', ...JOB_HEADINGS } });
    void this.zones.update(bucket);
    await this.states.go(State.ZONE_JOBS, { zoneId: zone?.id, zone, jobs: [bucket], checkpoint });
  }

  private clockSiteTime(checkpoint: CheckPoint): void {
    if (checkpoint instanceof Tag) this.siteTime.manageByCheckPoint(checkpoint);
  }

  /** What the locker has not told yet. */
  private tellFailure(error: unknown): void {
    const isDeactivated = error instanceof HTTPReject && error.stack === 'ZONE_DEACTIVATED';
    if (isDeactivated) void this.popups.create({ isAlert: true, titleI18n: 'WARNING', templateI18n: 'ZONE_INACTIVE' });
    else this.log.warn('The scan leads nowhere', error);
  }
}

export function startSites(): void {
  const zones = service(ZoneService);
  service(Screens).success.subscribe(({ to }) => zones.followScreen(to.name));
}
