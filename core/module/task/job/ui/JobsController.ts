import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { briefcaseOutline } from 'ionicons/icons';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { followSchedules } from 'core/module/schedule/followSchedules';
import type { Job } from 'core/module/task/job/Job';
import type { JobCase } from 'core/module/task/job/JobCase';
import { JobCaseDAO } from 'core/module/task/job/JobCaseDAO';
import { JobCaseListManager } from 'core/module/task/job/JobCaseListManager';
import { JobDAO } from 'core/module/task/job/JobDAO';
import { RequiredJobs } from 'core/module/task/job/ui/RequiredJobs';
import { shownBuckets } from 'core/module/task/job/ui/shownBuckets';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourService } from 'core/module/task/tour/TourService';
import { TaskNotDoneDialog } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneDialog';
import type { TaskListOptions } from 'core/module/task/ui/tasks/TaskListOptions';
import { TasksDirective } from 'core/module/task/ui/tasks/TasksDirective';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { BackButtonService } from 'core/utils/BackButtonService';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Log } from 'core/utils/log/Log';
import type { Direction } from 'core/utils/navigation/ScreenState';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ briefcaseOutline });

export interface JobsParams {
  zoneId?: number;
  /** On tour. */
  tourId?: number;
  /** To mark. */
  jobId?: number | null;
  /** The first bucket is what the user came for. */
  jobs?: TaskBucket[] | null;
  /** He stands there: what is required is to be done before he goes on. */
  checkpoint?: CheckPoint | null;
  /** On tour: at which he came to it. */
  tourPoint?: TourPoint | null;
  /** Where they are done; on tour the site of the latest scan. */
  zone?: Zone | null;
}

const SAME_TAP_MS = 300;

/** What is to be done at a site or a checkpoint, also on tour. */
@Component({
  selector: 'jobs-view',
  imports: [EmptyList, HeaderTitleElement, IonContent, TasksDirective, TranslatePipe],
  templateUrl: './JobsView.html',
})
export class JobsController {
  buckets: TaskBucket[] = [];
  readonly options: TaskListOptions = {
    execute: (job) => this.execute(job),
    abort: (job, jobCase) => this.abort(job, jobCase),
    resume: (jobCase) => this.resume(jobCase),
  };
  private readonly animation = inject(AnimationService);
  private readonly backButton = inject(BackButtonService);
  private readonly device = inject(DeviceDAO);
  private readonly history = inject(TaskHistoryStorage);
  private readonly jobCases = inject(JobCaseDAO);
  private readonly jobs = inject(JobDAO);
  private readonly log = inject(Log);
  private readonly notDone = inject(TaskNotDoneDialog);
  private readonly openCases = inject(JobCaseListManager);
  private readonly required = new RequiredJobs();
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly tours = inject(TourService);
  private readonly vibration = inject(VibrationService);
  private readonly zones = inject(ZoneDAO);
  private params: JobsParams = {};
  private zone?: Zone;
  private unfollow?: () => void;

  beforeEnter(): void {
    this.params = this.states.getParams<JobsParams>();
    this.zone = this.params.zone ?? this.zones.getCurrent();
    this.options.markedTaskId = this.params.jobId;
    this.options.hasFormsModule = !!this.device.getSettings()?.hasFormsModule;
    this.buckets = shownBuckets(this.params.jobs ?? []);
    for (const bucket of this.buckets.slice(1)) void this.zones.update(bucket);
    this.unfollow = followSchedules(() => this.sort());
  }

  afterEnter(direction: Direction): void {
    this.backButton.setListener(this.checkRequiredJobs);
    // The screen that a killed app comes back to is entered without a direction.
    if (direction === 'forward' && this.states.direction) this.begin();
    if (this.params.checkpoint) this.required.watch(this.buckets[0]);
  }

  beforeLeave(): void {
    this.required.unwatch();
    this.backButton.unSetListener();
  }

  afterLeave(): void {
    this.unfollow?.();
  }

  async execute(job: Job, fast = false): Promise<void> {
    if (this.time.tempLock('job', SAME_TAP_MS)) return;
    if (job.form) return this.openForm(job, undefined, fast);
    const { zone, checkpoint, tour, tourPoint } = this.place;
    await this.mark(job, 'JOB_DONE_NOTIFICATION_TITLE', () =>
      this.jobs.setToDone(job, zone, checkpoint, tour, tourPoint),
    );
  }

  async abort(job: Job, jobCase?: JobCase): Promise<void> {
    const message = await this.notDone.open().catch(() => undefined);
    if (!message || this.time.tempLock('job', SAME_TAP_MS)) return;
    const { zone, checkpoint, tour, tourPoint } = this.place;
    await this.mark(job, 'JOB_NOT_DONE', () =>
      jobCase
        ? this.giveUp(jobCase, message)
        : this.jobs.setToNotDone(job, zone, message.reason, message.notes, checkpoint, tour, tourPoint),
    );
  }

  resume(jobCase: JobCase): void {
    void this.openForm(jobCase.task as Job, jobCase);
  }

  /** What the back button does here. */
  readonly checkRequiredJobs = (): void => {
    if (this.mayLeave()) this.goBack();
  };

  mayLeave(): boolean {
    return this.required.mayLeave(!!this.options.hasFormsModule);
  }

  /** What was done at an earlier visit is to be done again. A single form opens by itself. */
  private begin(): void {
    const [main] = this.buckets;
    if (!this.params.checkpoint || !main) return;
    for (const job of main.available.all as Job[]) {
      if (!job.required || !job.cases?.length) continue;
      job.cases = [];
      void this.zones.update(job);
    }
    const [job] = main.tasks as Job[];
    const isOnlyForm = main.tasks.length === 1 && !main.cases.length && !job.cases?.length && !!job.form;
    if (isOnlyForm && this.options.hasFormsModule) void this.execute(job, true);
  }

  /** That of the list. Scans and signals may have led on since it was opened. */
  private get place() {
    const { checkpoint, tourPoint } = this.params;
    const walk = this.tours.oTourCase;
    return {
      zone: this.zone,
      checkpoint: checkpoint ?? undefined,
      tour: walk?.task,
      // An earlier version did not store it, and the app may be updated while the list is open.
      tourPoint: tourPoint ?? walk?.getVisitedTourPointCaseByCheckpointId(checkpoint?.id)?.tourPoint,
    };
  }

  /** The user is told once the report is safe. */
  private async mark(job: Job, text: KeyOrText, report: () => Promise<RequestTicket>): Promise<void> {
    this.animation.startBackdrop();
    let ticket: RequestTicket;
    try {
      ticket = await report();
    } catch (error) {
      this.log.error(`Job ${job.id} cannot be reported`, error);
      this.toasts.showLongToast('UNEXPECTED_ERROR');
      return;
    } finally {
      this.animation.stopLoading();
    }
    if (this.options.markedTaskId === job.id) this.options.markedTaskId = undefined;
    this.vibration.short();
    this.toasts.confirm(ticket, text);
    this.sort();
    this.required.update();
    if (!this.buckets.some(({ available }) => available.all.some((task) => !task.isProcessed()))) this.leaveWhenDone();
  }

  private leaveWhenDone(): void {
    const { params } = this;
    void this.time.invokeApply(() => {
      if (this.states.getParams() !== params) return; // The user has left already.
      this.toasts.showLongToast('ALL_JOBS_DONE');
      this.goBack();
    });
  }

  private async giveUp(jobCase: JobCase, message: TaskCaseAbortMessage): Promise<RequestTicket> {
    jobCase.aborted = message;
    const ticket = await this.jobCases.abortCase(jobCase);
    this.openCases.remove(jobCase);
    const job = jobCase.task!;
    if (this.buckets.some((bucket) => bucket.hasBegun(job))) return ticket; // the last form tells how the job ended
    this.history.addAborted(jobCase);
    void this.zones.update(job);
    return ticket;
  }

  private openForm(job: Job, jobCase?: JobCase, fast?: boolean): Promise<void> {
    const { zone, checkpoint, tourPoint } = this.place;
    const { tourId } = this.params;
    const ids = { zoneId: zone?.id, jobId: job.id, ...(tourId && { tourId }) };
    const screen = tourId ? State.ZONE_TOUR_JOB_FORM : State.ZONE_JOB_FORM;
    return this.states.go(screen, { ...ids, job, zone, checkpoint, tourPoint, ...(jobCase && { jobCase }) }, { fast });
  }

  private goBack(): void {
    this.backButton.unSetListener();
    void this.states.goBack();
  }

  private sort(): void {
    for (const bucket of this.buckets) bucket.update();
  }
}
