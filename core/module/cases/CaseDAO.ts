import { Injectable, inject } from '@angular/core';
import type { Case } from 'core/module/cases/Case';
import { CaseBroker, type CaseStep } from 'core/module/cases/CaseBroker';
import { CaseJob } from 'core/module/cases/CaseJob';
import { CaseMapper } from 'core/module/cases/CaseMapper';
import type { CaseRecord } from 'core/module/cases/CaseRecord';
import { type CaseList, CaseSessionStorage } from 'core/module/cases/CaseSessionStorage';
import type { CommentThread } from 'core/module/comments/CommentDAO';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { type PartName, PartsDAO } from 'core/module/parts/PartsDAO';
import { Status, type StatusValue } from 'core/module/status/Status';
import { personOf } from 'core/module/user/Person';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import type { RequestDescription } from 'core/utils/http/HTTPReqOptions';

type Canceller = PromiseLike<unknown>;

/** A case, or one of its jobs: both have an editor, comments and files. */
export type CaseOrJob = Case | CaseJob;

/** A job only has comments and files. */
export type CasePart = PartName | 'incidents';

const STATUS_AFTER: Readonly<Record<CaseStep, StatusValue>> = {
  start: Status.STARTED,
  pause: Status.PAUSED,
  resume: Status.STARTED,
  done: Status.FINISHED,
};

/** The cases of the user. What he does with them is seen at once, and survives whatever is loaded before it is sent. */
@Injectable({ providedIn: 'root' })
export class CaseDAO extends PartsDAO<CaseOrJob, CasePart> {
  protected readonly parts: readonly CasePart[] = ['comments', 'files', 'changes', 'incidents'];
  protected readonly session = inject(CaseSessionStorage);
  private readonly broker = inject(CaseBroker);
  private readonly incidents = inject(IncidentDAO);
  private readonly mapper = inject(CaseMapper);
  private readonly users = inject(UserDAO);

  /** The list stays the same while the session lasts, and is filled anew. Nothing before the first fetch. */
  getCases(): CaseList | undefined {
    return this.session.get();
  }

  /** Those of the site, and those of its customer. */
  getZoneCases({ id, parent }: Pick<Zone, 'id' | 'parent'>): Case[] | undefined {
    const ids: Record<string, number | undefined> = { customer: parent?.id, zone: id, buildings: id };
    const isHere = (group: { type: string; id: number }) => ids[group.type] === group.id;
    return this.getCases()?.filter(({ assignment }) => assignment?.some(isHere));
  }

  /** Without a canceller, `cancel('fetchCases')` ends it. */
  fetchCases(canceller?: Canceller): Promise<CaseList> {
    return this.load(() =>
      canceller
        ? this.broker.fetchCases(false, canceller)
        : this.makeCancellable(this.broker, 'fetchCases', null, false),
    );
  }

  /** After an event of the server: no sign that anybody is at work. */
  refetchCases(canceller: Canceller): Promise<CaseList> {
    return this.load(() => this.broker.fetchCases(true, canceller));
  }

  current<T extends CaseOrJob>(place: T): T {
    if (place instanceof CaseJob) {
      const jobs = place.case && this.current(place.case).jobs;
      return (jobs?.find(({ id }) => id === place.id) as T | undefined) ?? place;
    }
    return (this.getCases()?.find(({ id }) => id === place.id) as T | undefined) ?? place;
  }

  /** Whether the user is the editor. */
  isOwn(place: Pick<CaseOrJob, 'owner'> | undefined): boolean {
    const user = this.users.getCurrent();
    return !!user && place?.owner?.id === user.id;
  }

  /** Those of a job want to read null in the place of a parent. */
  override threadOf(owner: CaseOrJob): CommentThread {
    return { ...super.threadOf(owner), ...(owner instanceof CaseJob && { noParent: null }) };
  }

  changeCase(theCase: Case, step: 'start' | 'done'): Promise<void> {
    return this.takeStep(theCase, step, { status: STATUS_AFTER[step] });
  }

  /** Whoever works on a job becomes its editor. */
  changeJob(job: CaseJob, step: CaseStep): Promise<void> {
    return this.takeStep(job, step, { status: STATUS_AFTER[step], owner: personOf(this.users.getCurrent()!) });
  }

  /** Takes over what the server tells of a case or job, unless the user has gone on without a connection. */
  async follow(place: CaseOrJob, news: Partial<Pick<CaseOrJob, 'status' | 'owner'>>): Promise<void> {
    const known = this.unsent.putBackWaiting(this.routeOf(place), { ...news });
    this.change(place, _.isPromise(known) ? await known : known);
  }

  protected owners(): CaseOrJob[] {
    return this.getCases()?.flatMap((one) => [one, ...(one.jobs ?? [])]) ?? [];
  }

  protected routeOf(place: CaseOrJob): string {
    return place instanceof CaseJob ? `case/${place.case?.id}/job/${place.id}` : `case/${place.id}`;
  }

  protected describeUpload({ name }: CaseOrJob): RequestDescription {
    return { type: 'CASE_UPLOAD', details: name };
  }

  protected override mapPart(place: CaseOrJob, part: CasePart, records: unknown): object[] {
    if (part !== 'incidents') return super.mapPart(place, part, records);
    return this.incidents.mapResultService(records as Parameters<IncidentDAO['mapResultService']>[0]);
  }

  private async load(request: () => Promise<CaseRecord[] | null>): Promise<CaseList> {
    await this.loadLatest('cases', request, (records) => {
      const before = this.getCases() ?? [];
      void this.session.set((records ?? []).map((record) => this.complete(record, before)));
      this.getCases()!.created = Date.now();
      this.hooks.execute(this.hooks.HOOK.CASES_UPDATED);
    });
    return this.getCases()!;
  }

  private complete(record: CaseRecord, known: readonly Case[]): Case {
    const mapped = this.mapper.mapCase(record);
    const before = known.find(({ id }) => id === mapped.id);
    this.goOnWith(mapped, before);
    for (const job of mapped.jobs ?? []) {
      this.goOnWith(
        job,
        before?.jobs?.find(({ id }) => id === job.id),
      );
    }
    mapped.update();
    return mapped;
  }

  private goOnWith(fresh: CaseOrJob, before: CaseOrJob | undefined): void {
    this.unsent.putBack(this.routeOf(fresh), fresh);
    this.keepParts(fresh, before);
  }

  private async takeStep(place: CaseOrJob, step: CaseStep, change: object): Promise<void> {
    const route = this.routeOf(place);
    this.change(place, change);
    await this.unsent.keep(route, change, this.broker.change(route, step, place.name));
  }

  private change(place: CaseOrJob, change: object): void {
    Object.assign(place, change);
    this.save(place);
    if (!(place instanceof CaseJob) || !place.case) return;
    place.case.update();
    this.save(place.case);
  }
}
