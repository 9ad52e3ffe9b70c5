import { Injectable, inject } from '@angular/core';
import { AbortTourCaseTicketLineSpot } from 'core/module/task/tour/AbortTourCaseTicketLineSpot';
import { PauseTourCaseTicketLineSpot } from 'core/module/task/tour/PauseTourCaseTicketLineSpot';
import { ResumeTourCaseTicketLineSpot } from 'core/module/task/tour/ResumeTourCaseTicketLineSpot';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseBroker } from 'core/module/task/tour/TourCaseBroker';
import { OpenCase } from 'core/module/zone/OpenCase';
import type { Zone } from 'core/module/zone/Zone';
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
    const { task, parent } = tourCase;
    const allowedStart = task?.prevOccurrence?.calculateAllowedSyncTimestamp();
    tourCase.requestTicket = await this.broker.createCase(task?.id, parent?.id, allowedStart);
    await this.setCurrent(tourCase);
    (parent as Zone).tours?.cases.unshift(tourCase);
    await service(CURRENT_ZONE).update('tours');
    return tourCase;
  }

  pauseCase(tourCase: TourCase): Promise<RequestTicket> {
    void service(CURRENT_ZONE).update(tourCase);
    const { id, requestTicket: ticket } = tourCase;
    return id === undefined ? new PauseTourCaseTicketLineSpot({ ticket }).onResolve() : this.broker.pauseCase(id);
  }

  resumeCase({ id, requestTicket: ticket, breaks }: TourCase): Promise<RequestTicket> {
    const last = breaks?.at(-1);
    if (last) void service(CURRENT_ZONE).update(last);
    return id === undefined ? new ResumeTourCaseTicketLineSpot({ ticket }).onResolve() : this.broker.resumeCase(id);
  }

  abortCase({ id, requestTicket: ticket }: TourCase, reason?: string, notes?: string): Promise<RequestTicket> {
    void this.unsetCurrent();
    if (id !== undefined) return this.broker.abortCase(id, reason, notes);
    return new AbortTourCaseTicketLineSpot({ ticket, userSelection: reason, remarks: notes }).onResolve();
  }
}
