import { Injectable, inject } from '@angular/core';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseBroker } from 'core/module/task/tour/TourCaseBroker';
import { UnfinishedTourCaseSessionStorage } from 'core/module/task/tour/UnfinishedTourCaseSessionStorage';
import { UserDAO } from 'core/module/user/UserDAO';
import { NoUserSession, NotFound } from 'core/utils/errors/$error';
import { DAO } from 'core/utils/http/DAO';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

@Injectable({ providedIn: 'root' })
export class TourCaseDAO extends DAO {
  private readonly broker = inject(TourCaseBroker);
  private readonly unfinished = inject(UnfinishedTourCaseSessionStorage);
  private readonly users = inject(UserDAO);

  /** Looks for a walk that was interrupted, to offer it to the user. */
  async getUnfinishedCases(canceller?: PromiseLike<unknown>): Promise<void> {
    const user = this.users.getCurrent();
    if (!user) throw new NoUserSession();
    const [first] = await this.broker.getUnfinishedCases(user.id, canceller);
    if (!first) return;
    const { id, tour_id, name, created, zone } = first;
    void this.unfinished.set(new TourCase({ id, timestamp: created, task: { id: tour_id, name }, parent: zone }));
  }

  getUnfinished(): TourCase | undefined {
    return this.unfinished.get();
  }

  unsetUnfinished(): Promise<void> {
    return this.unfinished.unset();
  }

  /** Resolves once the request is in the queue. */
  async pauseCase({ id }: TourCase): Promise<RequestTicket> {
    return this.broker.pauseCase(known(id));
  }

  /** Resolves once the request is in the queue. */
  async abortCase({ id }: TourCase, reason?: string, notes?: string): Promise<RequestTicket> {
    return this.broker.abortCase(known(id), reason, notes);
  }
}

function known(id: number | undefined): number {
  if (id === undefined) throw new NotFound('The server does not know this tour case');
  return id;
}
