import { Injectable, inject } from '@angular/core';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import type { FormCase } from 'core/module/task/form/FormCase';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import type { OpenForm } from 'core/module/task/form/ui/OpenForm';
import type { Job } from 'core/module/task/job/Job';
import { JobCase } from 'core/module/task/job/JobCase';
import { JobCaseDAO } from 'core/module/task/job/JobCaseDAO';
import { JobCaseListManager } from 'core/module/task/job/JobCaseListManager';
import { JobCaseSessionStorage } from 'core/module/task/job/JobCaseSessionStorage';
import { JobDAO } from 'core/module/task/job/JobDAO';
import { JobFormDraftStorage } from 'core/module/task/job/JobFormDraftStorage';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { Log } from 'core/utils/log/Log';
import type { Model } from 'core/utils/model/Model';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

interface JobFormParams {
  job?: Job | null;
  /** Where the job was listed. */
  zone?: Zone | null;
  checkpoint?: CheckPoint | null;
  /** On tour. */
  tourId?: number;
  tourPoint?: TourPoint | null;
  /** To go on with. */
  jobCase?: JobCase | null;
}

/** The form of a job. One for each screen. */
@Injectable()
export class JobForm implements OpenForm {
  readonly stepsBack = 1;
  canTakeOver = false;
  isDraft = false;
  private readonly formCases = inject(FormCaseDAO);
  private readonly jobCases = inject(JobCaseDAO);
  private readonly jobs = inject(JobDAO);
  private readonly lists = inject(JobCaseListManager);
  private readonly log = inject(Log);
  private readonly session = inject(JobCaseSessionStorage);
  private readonly tourCases = inject(TourCaseDAO);
  private readonly users = inject(UserDAO);
  private jobCase?: JobCase;
  /** What the user has decided. */
  private end?: 'saved' | 'submitted' | 'discarded';

  get formCase(): FormCase | undefined {
    return this.jobCase?.formCase;
  }

  get subject(): Job | undefined {
    return this.jobCase?.task;
  }

  open(params: JobFormParams, isRestored: boolean): void {
    const stored = isRestored ? this.session.get() : undefined;
    this.jobCase = stored ?? this.begin(params);
    this.canTakeOver = this.jobCase?.id === undefined && !!this.formCase?.form?.allowCaseTakeover;
  }

  /** Also the last words, which may come after the decision. */
  update(changed: Model): void {
    if (!this.end || this.end === 'saved') void this.session.update(changed);
  }

  listEarlier(canceller: PromiseLike<unknown>): Promise<JobCase[]> {
    return this.jobCases.listCases(this.subject!, canceller);
  }

  /** What was entered so far gives way, and comes back only when the user discards his input. */
  takeOver(template: FormCase): void {
    const { jobCase } = this;
    const before = jobCase?.formCase;
    if (!jobCase || !before || this.end) return;
    // The server may know the old entries: a field that is empty now has to be emptied there, too.
    for (const fieldCase of template.fieldCases ?? []) {
      const old = before.fieldCases?.find(({ field }) => field?.id === fieldCase.field?.id);
      if (fieldCase.value === undefined && old?.value !== undefined) fieldCase.answer(undefined);
    }
    jobCase.replaced ??= before;
    jobCase.formCase = template;
    this.update(jobCase);
  }

  async findSent(): Promise<string | undefined> {
    const { jobCase } = this;
    const step = jobCase && (await this.jobCases.recogniseCreation(jobCase));
    if (!step) return undefined;
    const ticket = jobCase.requestTicket!;
    // The site of a draft was loaded after the login.
    const isKnownToSite = this.isDraft && !(await ticket.isWaiting());
    if (this.end) return undefined;
    const isPaused = step === 'createPausedCase';
    await this.finish(isPaused ? 'saved' : 'submitted', () => {
      const request = Promise.resolve(ticket);
      if (isPaused && !isKnownToSite) this.lists.add(jobCase);
      return isKnownToSite || jobCase.task!.isProcessed() ? request : this.markDone(request);
    });
    return isPaused ? 'JOB_SAVED_NOTIFICATION_TITLE' : 'JOB_DONE_NOTIFICATION_TITLE';
  }

  async pause(): Promise<string | undefined> {
    const ticket = await this.finish('saved', () => this.write());
    return ticket.isStored() ? 'JOB_SAVED_NOTIFICATION_TITLE' : undefined;
  }

  async submit(): Promise<string | undefined> {
    const jobCase = this.jobCase!;
    const isNew = !this.jobCases.isCreated(jobCase);
    const ticket = await this.finish('submitted', async () => {
      const request = this.jobCases.createFinishedCase(jobCase);
      if (isNew) return this.markDone(request);
      await request;
      this.lists.remove(jobCase);
      return request;
    });
    if (!ticket.isStored()) return undefined;
    return isNew ? 'JOB_DONE_NOTIFICATION_TITLE' : 'FORM_CLOSED';
  }

  /** A new form is forgotten, one that was saved before is again as it was when it was opened. */
  discard(): void {
    const { jobCase } = this;
    if (this.end) return;
    if (jobCase && this.jobCases.isCreated(jobCase)) {
      jobCase.formCase = jobCase.replaced ?? jobCase.formCase;
      for (const entry of jobCase.formCase!.restoreBackup()) this.update(entry);
      this.forgetBackup();
    }
    this.end = 'discarded';
  }

  keep(): void {
    if (this.end || !this.formCase?.isEdited()) return;
    this.write().catch((error: unknown) => void this.log.error('Form not saved on the way out', error));
    // The user may stay all the same: from now on only what he changes next is new.
    this.jobCase!.replaced = undefined;
    this.formCase.createBackup();
  }

  close(): void {
    this.keep();
    if (this.jobCase && this.jobCases.isCreated(this.jobCase)) this.forgetBackup();
    void this.session.unset();
  }

  private begin(params: JobFormParams): JobCase | undefined {
    const { job, jobCase } = params;
    if (!jobCase?.formCase && !job?.form) return undefined;
    const begun = jobCase?.formCase ? jobCase : this.newCase(job!, params);
    begun.formCase!.createBackup();
    const draft = new JobFormDraftStorage().take(begun);
    const entered = draft ? begun.formCase!.enter(draft.edits, draft.before) : [];
    this.isDraft = !!draft;
    begun.requestId = draft?.requestId ?? begun.requestId;
    void this.session.set(begun);
    // It was stored before without the backup.
    if (begun === jobCase) for (const changed of [begun.formCase!, ...entered]) void this.session.update(changed);
    return begun;
  }

  private newCase(job: Job, { zone, checkpoint, tourId, tourPoint }: JobFormParams): JobCase {
    return new JobCase({
      task: job,
      formCase: this.formCases.createCase(job.form!),
      user: this.users.getCurrent(),
      tour: tourId === undefined ? undefined : this.tourCases.getCurrent()?.task,
      tourPoint: tourPoint ?? undefined,
      parent: checkpoint ?? zone ?? job.assignment.zones.at(0),
      requestId: _.randomString(),
    });
  }

  /** At once, so that nothing is kept a second time on the way out. */
  private async finish(end: NonNullable<JobForm['end']>, send: () => Promise<RequestTicket>): Promise<RequestTicket> {
    this.end = end;
    let ticket: RequestTicket;
    try {
      ticket = await send();
    } catch (error) {
      this.end = undefined;
      throw error;
    }
    // An app that dies now must not come back to it.
    await this.session.unset();
    return ticket;
  }

  private async write(): Promise<RequestTicket> {
    const jobCase = this.jobCase!;
    const isNew = !this.jobCases.isCreated(jobCase);
    const request = this.jobCases.createPausedCase(jobCase);
    if (!isNew) return request;
    this.lists.add(jobCase);
    return this.markDone(request);
  }

  private forgetBackup(): void {
    const jobCase = this.jobCase!;
    jobCase.replaced = undefined;
    jobCase.formCase!.clearBackup();
    for (const changed of [jobCase.formCase!, jobCase]) this.update(changed);
  }

  private markDone(report: Promise<RequestTicket>): Promise<RequestTicket> {
    const job = this.jobCase!.task!;
    job.setToDone();
    return this.jobs.keepDone(job, report);
  }
}
