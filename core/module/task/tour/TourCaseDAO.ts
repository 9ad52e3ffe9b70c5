/*
 * Turns the server's records of walks into TourCase objects and carries out what the user does
 * with a walk. The walks of a site are matched with the tours that zone.tours must already hold,
 * and a walk begun here gets a stop for each point of its tour. Pause and resume change the
 * TourCase first and then hand it to TourCaseProxy, which queues the request and keeps the phone's
 * state, whereas abort goes straight to the proxy. A walk found at the login is kept apart from
 * the current one, in its own session storage.
 */
import { Injectable, inject } from '@angular/core';
import { Tour } from 'core/module/task/tour/Tour';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseBroker, TourCaseRecord } from 'core/module/task/tour/TourCaseBroker';
import { TourCaseProxy } from 'core/module/task/tour/TourCaseProxy';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourPointCaseDAO } from 'core/module/task/tour/TourPointCaseDAO';
import { UnfinishedTourCaseSessionStorage } from 'core/module/task/tour/UnfinishedTourCaseSessionStorage';
import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { NoUserSession } from 'core/utils/errors/$error';
import { DAO } from 'core/utils/http/DAO';
import { Log } from 'core/utils/log/Log';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** A site brings only so many walks, the newest ones. */
const CASES_OF_ZONE = 10;

@Injectable({ providedIn: 'root' })
export class TourCaseDAO extends DAO {
  private readonly broker = inject(TourCaseBroker);
  private readonly log = inject(Log);
  private readonly proxy = inject(TourCaseProxy);
  private readonly tourPointCases = inject(TourPointCaseDAO);
  private readonly unfinished = inject(UnfinishedTourCaseSessionStorage);
  private readonly users = inject(UserDAO);

  /** The walks that can be resumed, the newest first. The tours of the site are mapped already. */
  mapTourCases(zone: Zone, { tourcases }: { tourcases?: TourCaseRecord[] | null }): TourCase[] {
    // Sorted upwards and then reversed, so of two walks with the same time the later one in the
    // list comes first. Of 12 records the two oldest fall away; a missing or null list gives an
    // empty result.
    const newest = _.sortBy(tourcases ?? [], ['created'])
      .reverse()
      .slice(0, CASES_OF_ZONE);
    return newest.map((record) => this.mapExistingCase(zone, record));
  }

  /** Looks for a walk that was interrupted, to offer it to the user. */
  async getUnfinishedCases(canceller?: PromiseLike<unknown>): Promise<void> {
    const user = this.users.getCurrent();
    if (!user) throw new NoUserSession();
    const [first] = await this.broker.getUnfinishedCases(user.id, canceller);
    // Without a find, a walk that was stored earlier stays as it is.
    if (!first) return;
    const { id, tour_id, name, created, zone, tourPointCases } = first;
    // Not awaited, so the method may resolve before the walk is stored. The tour gets just its id
    // and name, and the points their ids, as the record holds no more.
    void this.unfinished.set(
      new TourCase({
        id,
        timestamp: created,
        task: new Tour({ id: tour_id, name }),
        parent: zone,
        tourPointCases: tourPointCases?.map(
          (one) => new TourPointCase({ id: one.id, visited: !!one.visited, tourPoint: new TourPoint(one.tourPoint) }),
        ),
      }),
    );
  }

  getUnfinished(): TourCase | undefined {
    return this.unfinished.get();
  }

  unsetUnfinished(): Promise<void> {
    return this.unfinished.unset();
  }

  /** The walk that goes on at the current site. */
  getCurrent(): TourCase | undefined {
    return this.proxy.getCurrent();
  }

  unsetCurrent(): Promise<void> {
    return this.proxy.unsetCurrent();
  }

  // Each of these resolves once the request is in the queue.

  createCase(task: Tour, parent: Zone): Promise<TourCase> {
    const user = this.users.getCurrent();
    const tourPointCases = task.tourpoints.map((tourPoint) => this.tourPointCases.mapNewCase(tourPoint));
    // The walk begins now; its record is dated a second later.
    const [editTimestamp, timestamp] = [0, 1000].map((ms) => new Date(Date.now() + ms).toISOString());
    // The proxy puts the ticket on this same object and adds it to the site's list, so callers
    // have to go on with the object that is returned.
    return this.proxy.createCase(new TourCase({ task, parent, user, tourPointCases, editTimestamp, timestamp }));
  }

  pauseCase(tourCase: TourCase): Promise<RequestTicket> {
    // Must come first: the proxy copies the breaks as soon as it is called and would otherwise
    // keep the walk without this pause.
    tourCase.pause();
    return this.proxy.pauseCase(tourCase);
  }

  resumeCase(tourCase: TourCase): Promise<RequestTicket> {
    tourCase.resume();
    // The walk may come from the site's list without being the current one yet. Pausing leaves the
    // current one alone.
    void this.proxy.setCurrent(tourCase);
    return this.proxy.resumeCase(tourCase);
  }

  abortCase(tourCase: TourCase, reason?: string, notes?: string): Promise<RequestTicket> {
    return this.proxy.abortCase(tourCase, reason, notes);
  }

  private mapExistingCase(zone: Zone, record: TourCaseRecord): TourCase {
    const { id, tour_id, breaks, created, user, tourPointCases, requestTicket } = record;
    // A site without any tours also ends up in replaceTour. That is why the tours have to be
    // mapped beforehand: otherwise each walk would count as one of a deleted tour.
    const tour =
      (zone.tours?.tasks as Tour[] | undefined)?.find((one) => one.id === tour_id) ?? this.replaceTour(record);
    // The time goes to editTimestamp, which is the moment of the start in createCase too. An end
    // of null becomes undefined. The ticket is passed on so that the next steps of a walk begun on
    // this phone still wait behind its start.
    return new TourCase({
      id,
      task: tour,
      breaks: (breaks ?? []).map(({ start, end }) => new TimeBreak({ start, end: end ?? undefined })),
      tourPointCases: (tourPointCases ?? []).map((one) => this.tourPointCases.mapExistingCase(one, tour)),
      editTimestamp: created,
      user: new User(user),
      requestTicket,
    });
  }

  /** The walk of a tour that was deleted since can be ended all the same. */
  private replaceTour({ id, tour_id, name, tourPointCases }: TourCaseRecord): Tour {
    this.log.warn('Tour deleted?', { tourId: tour_id, tourCaseId: id });
    const tour = new Tour({ id: tour_id, name });
    // Set after the construction because the points refer back to the tour. It has just the points
    // that the record brings stops for.
    tour.tourpoints = (tourPointCases ?? []).map((one) => this.tourPointCases.mapTourPoint(one, tour));
    return tour;
  }
}
