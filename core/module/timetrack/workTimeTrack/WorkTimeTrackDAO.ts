import { Injectable, inject } from '@angular/core';
import { TimeTrackDAO } from 'core/module/timetrack/TimeTrackDAO';
import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { WorkTimeTrackBroker } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackBroker';
import type { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';

/** The work time of whoever is logged in. */
@Injectable({ providedIn: 'root' })
export class WorkTimeTrackDAO extends TimeTrackDAO {
  private readonly broker = inject(WorkTimeTrackBroker);
  private readonly users = inject(UserDAO);

  async get(canceller?: PromiseLike<unknown>): Promise<WorkTimeTrack | null> {
    return this.mapSingle(await this.broker.get(canceller));
  }

  /** Brings the user's work time to what the server knows. */
  async assignToUser(user: User, canceller?: PromiseLike<unknown>): Promise<User> {
    user.timeTrack = await this.get(canceller);
    void this.users.update('timeTrack');
    return user;
  }
}
