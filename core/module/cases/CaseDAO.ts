import { Injectable, inject } from '@angular/core';
import type { Case } from 'core/module/cases/Case';
import { CaseBroker, type CaseStep } from 'core/module/cases/CaseBroker';
import { CaseJob } from 'core/module/cases/CaseJob';
import { CaseMapper } from 'core/module/cases/CaseMapper';
import type { CasePart, CasePartRecords, CaseRecord } from 'core/module/cases/CaseRecord';
import { type CaseList, CaseSessionStorage } from 'core/module/cases/CaseSessionStorage';
import { HistoryMapper } from 'core/module/changes/HistoryMapper';
import { CommentDAO, type CommentThread } from 'core/module/comments/CommentDAO';
import { File } from 'core/module/file/File';
import { FileDAO } from 'core/module/file/FileDAO';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { Status, type StatusValue } from 'core/module/status/Status';
import { personOf } from 'core/module/user/Person';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import type { Image } from 'core/utils/camera/Image';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { Log } from 'core/utils/log/Log';
import { NetworkService } from 'core/utils/network/NetworkService';
import { Time } from 'core/utils/time/Time';
import { translate } from 'core/utils/translation/translate';

type Canceller = PromiseLike<unknown>;

/** A case, or one of its jobs: both have an editor, comments and files. */
export type CaseOrJob = Case | CaseJob;

const STATUS_AFTER: Readonly<Record<CaseStep, StatusValue>> = {
  start: Status.STARTED,
  pause: Status.PAUSED,
  resume: Status.STARTED,
  done: Status.FINISHED,
};

const PARTS = ['comments', 'files', 'changes', 'incidents'] as const;

/** The cases of the user. What he does with them is seen at once, and survives whatever is loaded before it is sent. */
@Injectable({ providedIn: 'root' })
export class CaseDAO extends DAO {
  private readonly broker = inject(CaseBroker);
  private readonly comments = inject(CommentDAO);
  private readonly files = inject(FileDAO);
  private readonly histories = inject(HistoryMapper);
  private readonly hooks = inject(HookService);
  private readonly incidents = inject(IncidentDAO);
  private readonly log = inject(Log);
  private readonly mapper = inject(CaseMapper);
  private readonly network = inject(NetworkService);
  private readonly session = inject(CaseSessionStorage);
  private readonly time = inject(Time);
  private readonly unsent = inject(UnsentChanges);
  private readonly users = inject(UserDAO);
  /** Lists that were loaded for a case before all cases were loaded anew. */
  private readonly outdated = new WeakSet<object>();
  private readonly fill: { [P in CasePart]: (place: CaseOrJob, records: CasePartRecords[P] | null) => void } = {
    comments: (place, records) => (place.comments = this.comments.map(records, this.threadOf(place))),
    files: (place, records) =>
      (place.files = this.unsent.putBack(filesOf(routeOf(place)), this.files.mapAttachments(records))),
    changes: (place, records) => ((place as Case).changes = this.histories.map(records)),
    incidents: (place, records) => ((place as Case).incidents = this.incidents.mapResultService(records)),
  };

  constructor() {
    super();
    const { OFFLINE_REQUEST_SYNCED } = this.hooks.HOOK;
    this.hooks.register(OFFLINE_REQUEST_SYNCED, (_reply, { url }: HTTPRequest) => this.onSent(url));
  }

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

  /** The case or job as it is held now: a fetch puts new ones in the place of the old. */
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

  /** Whether a part is to be loaded when somebody opens it. Without a connection what was loaded before has to do. */
  isWanted(place: CaseOrJob, part: CasePart): boolean {
    const list = (place as Case)[part];
    if (!list) return true;
    const isOld = this.outdated.has(list) || (part === 'files' && place.files!.some((file) => file.isUploading));
    return isOld && this.network.online;
  }

  async fetchPart(place: CaseOrJob, part: CasePart, isAutomated = false): Promise<void> {
    const route = routeOf(place);
    const before = (place as Case)[part];
    // Whoever opens it tries again, should this fail.
    if (isAutomated && before) this.outdated.add(before);
    const load = () => this.makeCancellable(this.broker, 'getPart', null, route, part, isAutomated);
    await this.loadLatest(`${part} of ${route}`, load, (records) => {
      const current = this.current(place);
      (this.fill[part] as (place: CaseOrJob, records: unknown) => void)(current, records);
      this.save(current);
    });
  }

  cancelPart(place: CaseOrJob, part: CasePart): void {
    this.cancel('getPart', routeOf(place), part);
  }

  /** For the comments of a case or job, which `CommentDAO` writes. */
  threadOf(owner: CaseOrJob): CommentThread {
    const isJob = owner instanceof CaseJob;
    return { route: routeOf(owner), owner, session: this.session, ...(isJob && { noParent: null }) };
  }

  changeCase(theCase: Case, step: 'start' | 'done'): Promise<void> {
    return this.takeStep(theCase, step, { status: STATUS_AFTER[step] });
  }

  /** Whoever works on a job becomes its editor. */
  changeJob(job: CaseJob, step: CaseStep): Promise<void> {
    return this.takeStep(job, step, { status: STATUS_AFTER[step], owner: personOf(this.users.getCurrent()!) });
  }

  /** Takes over what the server tells of a case or job, unless the user has gone on without a connection. */
  follow(place: CaseOrJob, news: Partial<Pick<CaseOrJob, 'status' | 'owner'>>): void {
    this.change(place, this.unsent.putBack(routeOf(place), { ...news }));
  }

  async uploadImage(place: CaseOrJob, { path }: Image): Promise<void> {
    const route = routeOf(place);
    const entry = new File({ name: translate('UPLOADING'), type: 'image' });
    place.files = [entry, ...(place.files ?? [])];
    this.save(place);
    await this.unsent.keep(filesOf(route), entry, this.broker.uploadImage(route, path!, place.name));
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
    this.keepParts(mapped, before);
    for (const job of mapped.jobs ?? []) {
      this.keepParts(
        job,
        before?.jobs?.find(({ id }) => id === job.id),
      );
    }
    mapped.update();
    return mapped;
  }

  /** What was opened upstairs can be read in the cellar. */
  private keepParts(fresh: CaseOrJob, before: CaseOrJob | undefined): void {
    this.unsent.putBack(routeOf(fresh), fresh);
    for (const part of PARTS) {
      const list = (before as Case | undefined)?.[part];
      if (!list) continue;
      Object.assign(fresh, { [part]: list });
      this.outdated.add(list);
    }
  }

  /** A photo has arrived, maybe one that was taken before a restart: its list gets the real one. */
  private async onSent(url = ''): Promise<void> {
    if (!url.endsWith('/files')) return;
    const places = this.getCases()?.flatMap((one) => [one, ...(one.jobs ?? [])]);
    const place = places?.find((one) => url.endsWith(`/${routeOf(one)}/files`));
    if (!place?.files?.some((file) => file.isUploading)) return;
    // What is being loaded may not have it yet.
    await this.getRunning('getPart')?.catch(() => undefined);
    await this.time.delay();
    await this.fetchPart(place, 'files', true).catch(() => undefined); // or when somebody opens them
  }

  private async takeStep(place: CaseOrJob, step: CaseStep, change: object): Promise<void> {
    const route = routeOf(place);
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

  /** As a whole, or comments that are not sent yet would be missing after a kill. The case may have left the session. */
  private save(place: CaseOrJob): void {
    this.session.updateModel(place).catch((error: unknown) => void this.log.debug('Case not stored', error));
  }
}

function routeOf(place: CaseOrJob): string {
  return place instanceof CaseJob ? `case/${place.case?.id}/job/${place.id}` : `case/${place.id}`;
}

function filesOf(route: string): string {
  return `files of ${route}`;
}
