import { Injectable, inject } from '@angular/core';
import { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import { JobCase } from 'core/module/task/job/JobCase';
import { JobCaseBroker, type JobCaseBody } from 'core/module/task/job/JobCaseBroker';
import { JobFormDraftStorage } from 'core/module/task/job/JobFormDraftStorage';
import { JobCaseListManager } from 'core/module/task/job/JobCaseListManager';
import { JobCaseProxy } from 'core/module/task/job/JobCaseProxy';
import { formCaseRecord, makeTemplate } from 'core/module/task/job/jobCaseTemplate';
import { Job } from 'core/module/task/job/Job';
import type { CreatedJobCase } from 'core/module/task/job/CreateJobCaseRM';
import type { JobCaseRecord, PreviousJobCase } from 'core/module/task/job/JobRecord';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { User } from 'core/module/user/User';
import { currentZone } from 'core/module/zone/currentZone';
import type { Zone } from 'core/module/zone/Zone';
import type { ZoneRecord } from 'core/module/zone/ZoneRecord';
import * as _ from 'core/utils/_';
import { dayjs } from 'core/utils/helpers/dayjs';
import { DAO } from 'core/utils/http/DAO';
import { ResultResolverService } from 'core/utils/http/ResultResolverService';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { SyncService } from 'core/utils/sync/SyncService';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';
import { translate } from 'core/utils/translation/translate';

/** A form that was begun and not finished, with what is known of it when its site is mapped. */
interface OpenForm extends Pick<JobCase, 'id' | 'parent' | 'editTimestamp' | 'formCase' | 'user' | 'requestTicket'> {
  job: JobCaseRecord['job'];
  isOver?: boolean;
}

/** What the server does not know yet of a form that was begun on this phone: all of it, or only the latest entries. */
interface BegunForm extends Partial<OpenForm> {
  /** Brings the server's id of it. */
  requestTicket: RequestTicket;
  siteId?: number;
}

/** How a case comes to the server. */
type Creation = 'createPausedCase' | 'createFinishedCase';

const BEGUN_HERE = 'forms begun on this phone';

/** Jobs that are carried out with a form. Each write resolves once it is in the queue. */
@Injectable({ providedIn: 'root' })
export class JobCaseDAO extends DAO {
  private readonly broker = inject(JobCaseBroker);
  private readonly formCases = inject(FormCaseDAO);
  private readonly lists = inject(JobCaseListManager);
  private readonly log = inject(Log);
  private readonly proxy = inject(JobCaseProxy);
  private readonly queue = inject(SyncService);
  private readonly resolver = inject(ResultResolverService);
  private readonly unsent = inject(UnsentChanges);
  /** Not in the queue yet. What follows waits, so that however often somebody taps, one case comes of it. */
  private readonly beingCreated = new WeakMap<JobCase, Promise<RequestTicket>>();

  /** The server has it, or will. */
  isCreated(jobCase: JobCase): boolean {
    return jobCase.id !== undefined || !!jobCase.requestTicket || this.beingCreated.has(jobCase);
  }

  /** For one that the app comes back to: it may have died when the queue had it, but nobody else knew that yet. */
  async recogniseCreation(jobCase: JobCase): Promise<Creation | undefined> {
    for (const creation of ['createPausedCase', 'createFinishedCase'] as const) {
      const $reqId = requestIdOf(jobCase, creation);
      // One that was paused before is gone on with.
      const isNews = creation === 'createFinishedCase' || !this.isCreated(jobCase);
      if (!isNews || !(await this.queue.hasTaken($reqId))) continue;
      jobCase.requestTicket = new RequestTicket({ $reqId });
      await this.formCases.uploadImageFieldCases(jobCase.formCase!, jobCase.requestTicket); // some may be missing
      return creation;
    }
    return undefined;
  }

  createPausedCase(jobCase: JobCase): Promise<RequestTicket> {
    return this.isCreated(jobCase) ? this.continueCase(jobCase) : this.create(jobCase, 'createPausedCase');
  }

  createFinishedCase(jobCase: JobCase): Promise<RequestTicket> {
    return this.isCreated(jobCase) ? this.finishCase(jobCase) : this.create(jobCase, 'createFinishedCase');
  }

  continueCase(jobCase: JobCase): Promise<RequestTicket> {
    return this.write(jobCase, 'continueCase');
  }

  finishCase(jobCase: JobCase): Promise<RequestTicket> {
    return this.write(jobCase, 'finishCase');
  }

  /** For the reason in its `aborted`. */
  async abortCase(jobCase: JobCase): Promise<RequestTicket> {
    await this.beingCreated.get(jobCase);
    return this.keep(jobCase, { isOver: true }, this.proxy.abortCase(jobCase));
  }

  /** The latest forms of this kind, as templates. */
  async listCases({ form }: Job, canceller?: PromiseLike<unknown>): Promise<JobCase[]> {
    const reply = await this.broker.listFormCases(form?.id, canceller);
    return (this.resolver.resolve(reply) as unknown as PreviousJobCase[]).map((record) => {
      const formCase = this.formCases.map(formCaseRecord(record, form?.fields ?? []), form);
      const { id, created: editTimestamp } = record;
      return new JobCase({ id, editTimestamp, user: formCase.user, formCase: makeTemplate(formCase, id) });
    });
  }

  /** Before a site is mapped: finds its forms that were begun on this phone and have entries that the server lacks. */
  async recogniseOpenForms({ jobcases }: Pick<ZoneRecord, 'jobcases'>): Promise<void> {
    if (!jobcases?.length) return;
    const begun = this.getBegunForms().map(({ requestTicket }) => requestTicket);
    const withPhotos = this.formCases.listUnsentPhotos().map(({ requestTicket }) => requestTicket);
    for (const requestTicket of _.removeNil([...begun, ...withPhotos, new JobFormDraftStorage().creation])) {
      const reply = await requestTicket.getReply().catch(() => undefined); // the site opens all the same
      const created = reply as CreatedJobCase | undefined;
      // Incidents have forms, too, and ids of their own.
      const isCreated = ({ id, formCase }: JobCaseRecord) =>
        id === created?.id && [undefined, formCase.id].includes(created?.formCase?.id);
      const known = created && jobcases.find(isCreated);
      if (known) known.requestTicket = requestTicket;
    }
  }

  /** Puts the open forms of a site, whose jobs, checkpoints and tours are mapped, beside their jobs. */
  mapJobCasesOfZone(zone: Zone, record: Pick<ZoneRecord, 'jobcases' | 'jobs' | 'checkpoints' | 'tours'>): void {
    const begun = new Map(this.getBegunForms().map((form) => [form.requestTicket.$reqId, form]));
    const known = (record.jobcases ?? []).flatMap((sent): OpenForm[] => {
      const { $reqId } = sent.requestTicket ?? {};
      const latest = begun.get($reqId);
      begun.delete($reqId);
      const form = this.mapOpenForm(sent);
      if (form && latest) return [{ ...form, ...latest, id: undefined }];
      return form ? [this.unsent.putBack(openForm(sent.id), form)] : [];
    });
    const unknown = [...begun.values()].filter((form) => form.siteId === zone.id) as OpenForm[];
    const cases = [...known, ...unknown]
      .filter(({ isOver }) => !isOver)
      .map(({ job, ...form }) => ({ job, jobCase: new JobCase(form) }));
    for (const { jobCase, job } of this.lists.addOfZone(cases, zone)) {
      this.log.error(`No job ${job.id} for its open form ${jobCase.id}`);
      // A list that is broken today must not end the forms of others.
      if (areJobsComplete(zone, record)) this.abortLost(jobCase, new Job(job));
    }
  }

  /** The site opens also when one of them is broken. */
  private mapOpenForm({
    id,
    job,
    zoneId,
    created,
    formCase,
    user,
    requestTicket,
  }: JobCaseRecord): OpenForm | undefined {
    try {
      return {
        id,
        job,
        parent: { id: zoneId },
        editTimestamp: dayjs.utc(created).toISOString(),
        formCase: this.formCases.mapOpen(formCase, requestTicket),
        user: user && new User({ id: user.id, firstName: user.firstName, lastName: user.lastName }),
        requestTicket,
      };
    } catch (error) {
      this.log.error(`Can not map the open form ${id}`, error);
      return undefined;
    }
  }

  private getBegunForms(): BegunForm[] {
    const changes = this.unsent.putBack(BEGUN_HERE, [] as BegunForm[]);
    const byForm = _.groupBy(changes, ({ requestTicket }) => requestTicket.$reqId!);
    return Object.values(byForm).map((all) => Object.assign({}, ...all) as BegunForm);
  }

  private abortLost(jobCase: JobCase, job: Job): void {
    jobCase.task = job;
    jobCase.aborted = new TaskCaseAbortMessage({
      reason: translate('TASK_NOT_DONE_OTHER_REASON'),
      notes: translate('TASK_DELETED'),
    });
    this.abortCase(jobCase).catch((error: unknown) => void this.log.warn('Lost form not aborted', error));
  }

  /**
   * All of it is handed to the queue before anything is waited for: a session that has expired leaves no second moment,
   * and the photos would be lost.
   */
  private create(jobCase: JobCase, method: Creation): Promise<RequestTicket> {
    const { task: job, formCase } = jobCase;
    const $reqId = requestIdOf(jobCase, method);
    jobCase.editTimestamp = _.isoDate();
    const request = this.broker[method]({
      jobId: job?.id,
      name: job?.name,
      allowedStart: job?.prevOccurrence?.calculateAllowedSyncTimestamp(),
      body: this.bodyOf(jobCase),
      attachLocation: !!currentZone()?.caseLocationTrack.job,
      $reqId,
    });
    const requestTicket = new RequestTicket({ $reqId });
    const photos = this.formCases.uploadImageFieldCases(formCase!, requestTicket);
    const { user, editTimestamp } = jobCase;
    const place = { siteId: currentZone()?.id, job: { id: job?.id, name: job?.name } };
    const begun = { ...place, formCase, user, editTimestamp, requestTicket };
    const created = (method === 'createPausedCase' ? this.unsent.keep(BEGUN_HERE, begun, request) : request)
      .then(async (ticket) => {
        jobCase.requestTicket = ticket;
        await photos;
        // An app that dies after "saved" must know that it was sent.
        await service(CURRENT_ZONE).update(jobCase);
        return ticket;
      })
      .finally(() => this.beingCreated.delete(jobCase));
    this.beingCreated.set(jobCase, created);
    return created;
  }

  private async write(jobCase: JobCase, method: 'continueCase' | 'finishCase'): Promise<RequestTicket> {
    const creation = this.beingCreated.get(jobCase);
    if (creation) await creation;
    const { id, requestTicket, formCase } = jobCase;
    const isForgotten = id === undefined && !!requestTicket?.$reqId && this.queue.isForgotten(requestTicket.$reqId);
    if (isForgotten) {
      this.formCases.forgetUploads(formCase!);
      return this.create(jobCase, method === 'finishCase' ? 'createFinishedCase' : 'createPausedCase');
    }
    const change = method === 'finishCase' ? { isOver: true } : { formCase };
    const request = this.keep(jobCase, change, this.proxy[method](jobCase, this.formCases.mapOut(formCase!)));
    const photos = this.formCases.uploadImageFieldCases(formCase!, jobCase.requestTicket);
    const [ticket] = await Promise.all([request, photos]);
    return ticket;
  }

  /** Until the server has it, a site that is loaded anew would bring the form back as it was before. */
  private keep(
    { id, requestTicket }: JobCase,
    change: Partial<BegunForm>,
    request: Promise<RequestTicket>,
  ): Promise<RequestTicket> {
    if (id !== undefined) return this.unsent.keep(openForm(id), change, request);
    return this.unsent.keep(BEGUN_HERE, { ...change, requestTicket }, request);
  }

  /** In a tour the point tells where it was. */
  private bodyOf({ formCase, tour, tourPoint, parent }: JobCase): JobCaseBody {
    const isAtCheckpoint = parent instanceof CheckPoint;
    return {
      ...this.formCases.mapOut(formCase!),
      ...(tour && { tourId: tour.id }),
      ...(tourPoint && { tourpointId: tourPoint.id }),
      ...(!isAtCheckpoint && { zoneId: parent?.id }),
      ...(isAtCheckpoint && !tour && { checkpointId: parent.id }),
    };
  }
}

/** Each way has its own: after a restart it tells which one was taken. */
function requestIdOf({ requestId = _.randomString() }: JobCase, creation: Creation): string {
  return `${requestId}-${creation}`;
}

function openForm(id: number): string {
  return `open form ${id}`;
}

/** Everything that the server has sent of them was understood. */
function areJobsComplete(
  { jobs, checkpoints, tours }: Zone,
  record: Pick<ZoneRecord, 'jobs' | 'checkpoints' | 'tours'>,
): boolean {
  const isComplete = (bucket: Zone['jobs'] | true, sent: readonly unknown[] | undefined) =>
    !!sent && (!sent.length || (typeof bucket === 'object' && bucket.tasks.length === sent.length));
  return (
    isComplete(jobs, record.jobs) &&
    isComplete(tours, record.tours?.entries) &&
    !!record.checkpoints?.every((sent) =>
      isComplete(checkpoints.find(({ id }) => id === sent.id)?.jobs, sent.jobs ?? []),
    )
  );
}
