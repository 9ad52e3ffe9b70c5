import { Injectable, inject } from '@angular/core';
import type { CreatedTourCase } from 'core/module/task/tour/CreateTourCaseResponseMapper';
import type { TourCase } from 'core/module/task/tour/TourCase';
import type { TourCaseRecord } from 'core/module/task/tour/TourCaseBroker';
import type { ZoneRecord } from 'core/module/zone/ZoneRecord';
import * as _ from 'core/utils/_';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { RequestTicket } from 'core/utils/sync/RequestTicket';

/** What the guard does on a walk. */
interface Step {
  start?: { siteId?: number; tourId?: number; created?: string; user?: TourCaseRecord['user'] };
  visit?: { tourPointId?: number; created?: string };
  /** All of them, after a pause or its end. */
  breaks?: TourCaseRecord['breaks'];
  isOver?: boolean;
}

interface UnsentStep extends Step {
  /** The server's id of the walk or, when it was begun on this phone, the id of the request that brings it. */
  walk?: number | string;
}

type Site = Pick<ZoneRecord, 'id' | 'tourcases' | 'tours'>;

const STEPS = 'steps of walks';

/**
 * A visit may wait for its position, and any step for the connection. Who leaves the site meanwhile and comes back finds
 * his walk as he left it.
 */
@Injectable({ providedIn: 'root' })
export class UnsentWalks {
  private readonly unsent = inject(UnsentChanges);

  keep({ id, requestTicket }: TourCase, step: Step, request: Promise<RequestTicket>): Promise<RequestTicket> {
    const unsent: UnsentStep = { walk: requestTicket?.$reqId ?? id, ...step };
    const noteStart = (ticket: RequestTicket) => {
      if (step.start) unsent.walk = ticket.$reqId;
      return ticket;
    };
    return this.unsent.keep(STEPS, unsent, request.then(noteStart));
  }

  /** Brings the walks of a site that was just loaded up to date. */
  async complete(site: Site): Promise<void> {
    const byWalk = _.groupBy(this.unsent.putBack(STEPS, [] as UnsentStep[]), ({ walk }) => String(walk));
    for (const steps of Object.values(byWalk)) {
      const { walk, start } = steps[0];
      const record = typeof walk === 'string' ? await this.findOwn(site, walk, start) : find(site, walk);
      if (!record) continue;
      for (const step of steps) apply(record, step);
      const isComplete = record.tourPointCases?.every(({ visited }) => visited);
      if (isComplete || steps.some(({ isOver }) => isOver)) _.pull(site.tourcases!, [record]);
    }
  }

  /** One that was begun on this phone. The server may not know of it yet. */
  private async findOwn(site: Site, $reqId: string, start: Step['start']): Promise<TourCaseRecord | undefined> {
    const requestTicket = new RequestTicket({ $reqId });
    const created = (await requestTicket.getReply().catch(() => undefined)) as CreatedTourCase | undefined;
    const known = find(site, created?.id);
    // What follows has to wait behind these steps.
    if (known) known.requestTicket = requestTicket;
    const tour = site.tours?.entries.find(({ id }) => id === start?.tourId);
    // A start that has arrived since the site was asked for is missing there, too.
    if (known || !tour || start?.siteId !== site.id) return known;

    const begun: TourCaseRecord = {
      tour_id: tour.id,
      name: tour.name,
      created: start.created,
      user: start.user,
      tourPointCases: tour.routepoints?.map(({ id }) => ({ tourPoint: { id } })),
      requestTicket,
    };
    (site.tourcases ??= []).push(begun);
    return begun;
  }
}

function find({ tourcases }: Site, walkId: number | undefined): TourCaseRecord | undefined {
  return walkId === undefined ? undefined : tourcases?.find(({ id }) => id === walkId);
}

function apply(walk: TourCaseRecord, { visit, breaks }: Step): void {
  if (breaks) walk.breaks = breaks;
  const stop = visit && walk.tourPointCases?.find(({ tourPoint }) => tourPoint.id === visit.tourPointId);
  if (stop && !stop.visited) Object.assign(stop, { visited: true, created: visit.created });
}
