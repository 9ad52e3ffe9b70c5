/*
 * Listens to the server's events from login to reset and applies those about cases to the list in
 * CaseDAO. onApiEvent() thins out floods and gives each event to handle(), which picks a handler
 * by name. A handler first writes the news to the objects already known, so that it shows at once,
 * and fetches the whole list where the event alone is not enough. Alerts come after that and are
 * decided by who the editor is then. `stop` is shared state: it holds the listener and tells
 * refetch() whether the session is still on.
 */
import { Injectable, inject } from '@angular/core';
import { Case } from 'core/module/cases/Case';
import { CaseAlert } from 'core/module/cases/CaseAlert';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { CaseMapper } from 'core/module/cases/CaseMapper';
import { CaseNews } from 'core/module/cases/CaseNews';
import type { CaseJobRecord, CaseRecord } from 'core/module/cases/CaseRecord';
import { Comment } from 'core/module/comments/Comment';
import type { Person } from 'core/module/user/Person';
import { HookService } from 'core/utils/HookService';
import { isUnanswered } from 'core/utils/http/isUnanswered';
import { onNextAnswer } from 'core/utils/http/onNextAnswer';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import type { ServerEvent } from 'core/utils/tokens/SERVER_EVENTS';

/** Of a case, or with `case_id` of a job. */
interface CommentEvent {
  id: number;
  case_id?: number;
  comment: { id: number; message: string; user: Person };
}

/**
 * The parent comes as `case.id` or as `case_id`; mapJob() prefers the first.
 */
type JobEvent = CaseJobRecord & { case_id?: number; case?: { id: number } };

/**
 * Used for the lock and for the wait after it, so events that come too soon end in a single fetch.
 */
const LIMIT_MS = 1000;

/** Keeps the cases in step with what the office and others do, and tells the user of what concerns him. */
@Injectable({ providedIn: 'root' })
export class CaseEventManager {
  private readonly alert = inject(CaseAlert);
  private readonly cases = inject(CaseDAO);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly mapper = inject(CaseMapper);
  private readonly news = inject(CaseNews);
  private readonly time = inject(Time);
  /**
   * Unregisters the listener. Undefined means that nobody is logged in, and then refetch() asks
   * for nothing.
   */
  private stop?: () => void;

  init(): void {
    const { API_EVENT, LOGIN_COMPLETE, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(LOGIN_COMPLETE, () => {
      // `??=` keeps a second LOGIN_COMPLETE without a reset between from registering twice, which
      // would handle each event double.
      this.stop ??= this.hooks.register(API_EVENT, (events: ServerEvent[]) => this.onApiEvent(events));
    });
    this.hooks.register(RESET_APP, () => {
      this.stop?.();
      // Must be cleared, or the next login would find it set and register no listener.
      this.stop = undefined;
    });
  }

  private onApiEvent(events: ServerEvent[]): void {
    const isTooSoon = this.time.tempLock('case', LIMIT_MS);
    const ofCases = events.filter(({ event }) => event.startsWith('CASE::'));
    // What a flood of events would have told comes with the list.
    if (isTooSoon && ofCases.length) this.time.waitForLast('case', () => this.refetch(), LIMIT_MS);
    // The whole batch is dropped here. The fetch that stands in for it has no `announce`, so new
    // cases, jobs and comments in it raise no alert.
    if (isTooSoon) return;
    for (const event of ofCases) {
      // Not awaited: the events of a batch start in order but may finish in another. Each has its
      // own catch, so one that fails does not hold up the rest.
      this.handle(event).catch((error: unknown) => void this.log.warn('Case event not understood', error));
    }
  }

  /**
   * Being async turns an error thrown before the first await into a rejection, which the caller
   * catches. Events with other names do nothing.
   */
  private async handle({ event, data }: ServerEvent): Promise<void> {
    switch (event) {
      case 'CASE::ASSIGNED':
        return this.caseAssigned(data as CaseRecord);
      case 'CASE::STATUS::CHANGED':
        return this.caseStatusChanged(data as CaseRecord);
      case 'CASE::JOB::ASSIGNED':
        return this.caseJobAssigned(data as JobEvent);
      case 'CASE::JOB::STATUS::CHANGED':
        return this.caseJobStatusChanged(data as JobEvent);
      case 'CASE::COMMENT::NEW':
      case 'CASE::JOB::COMMENT::NEW':
        // Comes first and waits for nothing, so the user hears of the comment even if loading the
        // comments fails.
        this.advertiseComment(data as CommentEvent);
        return this.refetchComments(data as CommentEvent);
      case 'CASE::COMMENT::CHANGE':
      case 'CASE::COMMENT::DELETE':
      case 'CASE::JOB::COMMENT::CHANGE':
      case 'CASE::JOB::COMMENT::DELETE':
        return this.refetchComments(data as CommentEvent);
    }
  }

  /**
   * Shows the new editor at once if the case is known, then fetches in every case. The fetched
   * list consists of new objects, so the case is looked up again before it is announced, and it is
   * announced if it is the user's.
   */
  private async caseAssigned(record: CaseRecord): Promise<void> {
    const { id, owner } = this.mapper.mapCase(record);
    const known = this.findCase(id);
    if (known) await this.cases.follow(known, { owner });
    await this.refetch(() => {
      const fetched = this.findCase(id);
      if (fetched && this.cases.isOwn(fetched)) this.alert.showCase(fetched);
    });
  }

  /** Another status may come with another editor. */
  private async caseStatusChanged(record: CaseRecord): Promise<void> {
    const changed = this.mapper.mapCase(record);
    const known = this.findCase(changed.id);
    if (known) await this.cases.follow(known, { status: changed.status });
    // If the editor is the user, the new status is enough. Otherwise the event counts as an
    // assignment too: a record with status PAUSED and no editor pauses the case, removes its owner
    // and fetches the list, which may correct both.
    if (!this.cases.isOwn(changed)) await this.caseAssigned(record);
  }

  /**
   * A known job is changed in place, and the list is fetched only if neither the job nor its case
   * belongs to the user. An unknown job can come only with the list, so the alert waits for it.
   */
  private async caseJobAssigned(record: JobEvent): Promise<void> {
    const job = this.mapJob(record);
    const known = this.findJob(job);
    if (known) {
      await this.cases.follow(known, { owner: job.owner });
      // Asks the known job after follow(), not the event, because an unsent step of the user may
      // have kept him as editor.
      if (this.cases.isOwn(known)) this.alert.showCaseJob(known);
      else if (!this.cases.isOwn(known.case)) await this.refetch();
      return;
    }
    await this.refetch(() => {
      const fetched = this.findJob(job);
      if (fetched && this.cases.isOwn(fetched)) this.alert.showCaseJob(fetched);
    });
  }

  private async caseJobStatusChanged(record: JobEvent): Promise<void> {
    const job = this.mapJob(record);
    const known = this.findJob(job);
    if (known) await this.cases.follow(known, { status: job.status });
    // With another editor, or none, the event goes on as an assignment; the status has been taken
    // over by then.
    if (!this.cases.isOwn(job)) await this.caseJobAssigned(record);
  }

  private advertiseComment({ id, case_id, comment: { id: commentId, message, user } }: CommentEvent): void {
    const comment = new Comment({ id: commentId, message, author: user });
    this.alert.showCaseComment(comment);
    // News is kept by case, also for a job: id 5 with case_id 801 is stored under 801 with job 5,
    // while id 801 alone is stored under 801 without a job.
    this.news.add(case_id ?? id, { comment, ...(case_id !== undefined && { job: { id } }) });
  }

  private async refetchComments({ id, case_id }: CommentEvent): Promise<void> {
    const theCase = this.findCase(case_id ?? id);
    // Stays undefined if the case or job is not in the list, and then no comments are loaded.
    const place = case_id === undefined ? theCase : theCase?.jobs?.find((job) => job.id === id);
    if (place) await this.cases.fetchPart(place, 'comments', true).catch(() => undefined); // their tab tries again
  }

  /** The server tells of it once: without a connection, the list is loaded when it answers again. */
  private async refetch(announce?: () => void): Promise<void> {
    // Also stops a delayed or repeated fetch whose turn comes after the user has logged out.
    if (!this.stop) return;
    try {
      await this.cases.refetchCases(this.time.tenSeconds());
    } catch (error) {
      // Passes `announce` on, so the alert is late but not lost. After other errors the list stays
      // as it is and nothing is announced.
      if (isUnanswered(error)) onNextAnswer(() => void this.refetch(announce));
      return;
    }
    announce?.();
  }

  private mapJob(record: JobEvent): CaseJob {
    // The parent is a bare case with an id, enough for findJob() to look up the real one. The
    // result serves for comparison and does not enter the list.
    return this.mapper.mapCaseJob(new Case({ id: record.case?.id ?? record.case_id }), record);
  }

  private findCase(caseId: number | undefined): Case | undefined {
    return this.cases.getCases()?.find(({ id }) => id === caseId);
  }

  private findJob({ id, case: parent }: CaseJob): CaseJob | undefined {
    return this.findCase(parent?.id)?.jobs?.find((job) => job.id === id);
  }
}

/** Start-up step. */
export function startCaseEvents(): void {
  service(CaseEventManager).init();
}
