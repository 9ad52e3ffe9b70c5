/*
 * Queues the requests of a walk and keeps the phone's state in step with them: the current walk,
 * the site's list and the record in UnsentWalks. createCase puts a ticket on the walk, and its
 * presence decides how pause, resume and abort go out: through a ticket line spot behind the
 * start, or directly with the server's id. The promise of each request is handed to UnsentWalks
 * together with the change it stands for, so the walk's breaks must be up to date before a call.
 */
import { Injectable, inject } from '@angular/core';
import { AbortTourCaseTicketLineSpot } from 'core/module/task/tour/AbortTourCaseTicketLineSpot';
import { PauseTourCaseTicketLineSpot } from 'core/module/task/tour/PauseTourCaseTicketLineSpot';
import { ResumeTourCaseTicketLineSpot } from 'core/module/task/tour/ResumeTourCaseTicketLineSpot';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseBroker } from 'core/module/task/tour/TourCaseBroker';
import { UnsentWalks } from 'core/module/task/tour/UnsentWalks';
import { OpenCase } from 'core/module/zone/OpenCase';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { service } from 'core/utils/service';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/**
 * Tells the server of a walk, and keeps it on the phone as the current one. The server's id of a walk that was started
 * here never comes to this phone: what follows waits in the queue until the start was answered.
 */
@Injectable({ providedIn: 'root' })
export class TourCaseProxy {
  private readonly broker = inject(TourCaseBroker);
  private readonly unsent = inject(UnsentWalks);
  private readonly current = new OpenCase<TourCase>('tourcase');

  getCurrent(): TourCase | undefined {
    return this.current.get();
  }

  setCurrent(tourCase: TourCase | undefined): Promise<void> {
    return this.current.set(tourCase);
  }

  unsetCurrent(): Promise<void> {
    return this.setCurrent(undefined);
  }

  /** Resolves when the start is in the queue and the walk on the phone. */
  async createCase(tourCase: TourCase): Promise<TourCase> {
    const { task, parent, user, editTimestamp: created } = tourCase;
    // Undefined for a tour without an earlier occurrence; the broker then leaves firstTryTimestamp
    // out.
    const allowedStart = task?.prevOccurrence?.calculateAllowedSyncTimestamp();
    const request = this.broker.createCase(task?.id, parent?.id, allowedStart);
    const start = {
      siteId: parent?.id,
      tourId: task?.id,
      created,
      user: user && _.pick(user, ['id', 'firstName', 'lastName']),
    };
    // Has to be set before the walk becomes current and enters the list: a step taken with neither
    // ticket nor id could not be tied to this start.
    tourCase.requestTicket = await this.unsent.keep(tourCase, { start }, request);
    await this.setCurrent(tourCase);
    // In front, because the list runs from the newest to the oldest, as mapTourCases builds it.
    (parent as Zone).tours?.cases.unshift(tourCase);
    await service(CURRENT_ZONE).update('tours');
    return tourCase;
  }

  pauseCase(tourCase: TourCase): Promise<RequestTicket> {
    // Passes the whole walk, as a pause adds a break; resuming just ends the last break and passes
    // that one.
    void service(CURRENT_ZONE).update(tourCase);
    const { id, requestTicket: ticket } = tourCase;
    const request = ticket ? new PauseTourCaseTicketLineSpot({ ticket }).onResolve() : this.broker.pauseCase(id);
    return this.unsent.keep(tourCase, { breaks: breaksOf(tourCase) }, request);
  }

  resumeCase(tourCase: TourCase): Promise<RequestTicket> {
    const { id, requestTicket: ticket, breaks } = tourCase;
    const last = breaks?.at(-1);
    if (last) void service(CURRENT_ZONE).update(last);
    const request = ticket ? new ResumeTourCaseTicketLineSpot({ ticket }).onResolve() : this.broker.resumeCase(id);
    return this.unsent.keep(tourCase, { breaks: breaksOf(tourCase) }, request);
  }

  abortCase(tourCase: TourCase, reason?: string, notes?: string): Promise<RequestTicket> {
    // Not awaited, and done before the request: on the phone the walk ends even without a
    // connection.
    void this.unsetCurrent();
    const { id, requestTicket: ticket } = tourCase;
    const request = ticket
      ? new AbortTourCaseTicketLineSpot({ ticket, userSelection: reason, remarks: notes }).onResolve()
      : this.broker.abortCase(id, reason, notes);
    // The site's list is not touched here; the end is recorded by isOver.
    return this.unsent.keep(tourCase, { isOver: true }, request);
  }
}

/**
 * Copies the breaks as they are at this step. With a pause at 22:10 and a resume at 22:20, the
 * call for the pause gives an undefined end and the one for the resume 22:20. A walk without
 * breaks gives an empty list.
 */
function breaksOf({ breaks = [] }: TourCase) {
  return breaks.map(({ start, end }) => ({ start, end }));
}
