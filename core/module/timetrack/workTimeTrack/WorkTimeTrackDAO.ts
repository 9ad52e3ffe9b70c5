import { Injectable, inject } from '@angular/core';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import type { TimeTrackActions } from 'core/module/timetrack/TimeTrackActions';
import { TimeTrackDAO } from 'core/module/timetrack/TimeTrackDAO';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { WORK_TIME, WorkTimeTrackBroker } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackBroker';
import type { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { NotRunning, NoUserSession } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { onNextAnswer } from 'core/utils/http/onNextAnswer';
import { Log } from 'core/utils/log/Log';
import type { Model } from 'core/utils/model/Model';
import type { Sent } from 'core/utils/sync/isSafe';

type Canceller = PromiseLike<unknown>;

interface State {
  user: User;
}

interface Change extends State {
  /** Takes it back. */
  undo: () => void;
  /** What is to be stored, if not the whole work time. */
  changed?: Model;
  canceller?: Canceller;
}

/** The work time of whoever is logged in. It changes on the phone at once, then the server is told. */
@Injectable({ providedIn: 'root' })
export class WorkTimeTrackDAO extends TimeTrackDAO implements TimeTrackActions {
  private readonly broker = inject(WorkTimeTrackBroker);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly shifts = inject(ShiftDAO);
  private readonly users = inject(UserDAO);
  /** Only the newest state may be corrected by the server. */
  private latest?: State;
  /** As the server told it; the user has changed nothing since if it is the latest. */
  private told?: State;

  constructor() {
    super();
    const { OFFLINE_REQUEST_SYNCED, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(OFFLINE_REQUEST_SYNCED, (_reply, { options }: HTTPRequest) => {
      if (options?.matter === WORK_TIME) this.onArrival();
    });
    this.hooks.register(RESET_APP, () => (this.latest = this.told = undefined));
  }

  start(canceller?: Canceller): Promise<Sent> {
    const user = this.currentUser();
    const former = user.timeTrack;
    user.timeTrack = new WorkTimeTrack();
    this.shifts.updateCases();
    const request = this.broker.start(canceller);
    this.hooks.execute(this.hooks.HOOK.WORK_TIME_TRACK_START);
    const undo = () => {
      user.timeTrack = former;
      this.shifts.updateCases();
    };
    return this.confirm(request, { user, undo, canceller });
  }

  /** A break that is still open ends with the work time, as the server sees it. */
  stop(canceller?: Canceller): Promise<Sent> {
    const { user, track } = this.runningTime();
    track.stop();
    user.timeTrack = null;
    this.shifts.updateCases();
    this.hooks.execute(this.hooks.HOOK.WORK_TIME_TRACK_STOP);
    const undo = () => {
      track.end = undefined;
      user.timeTrack = track;
      this.shifts.updateCases();
    };
    return this.confirm(this.broker.stop(canceller), { user, undo, canceller });
  }

  pause(canceller?: Canceller): Promise<Sent> {
    const { user, track } = this.runningTime();
    track.pause();
    const undo = () => {
      track.breaks?.pop();
      track.breakDuration = undefined;
      track.updateWorkTimeDuration();
    };
    return this.confirm(this.broker.pause(canceller), { user, undo, canceller });
  }

  resume(canceller?: Canceller): Promise<Sent> {
    const { user, track } = this.runningTime();
    track.resume();
    const pause = track.breaks!.at(-1)!;
    const undo = () => {
      pause.end = undefined;
      track.updateWorkTimeDuration();
    };
    return this.confirm(this.broker.resume(canceller), { user, undo, canceller, changed: pause });
  }

  /** The latest 25. */
  list(): Promise<WorkTimeTrack[]> {
    return this.makeCancellable(this.broker, 'list', ({ result }) => this.map(result));
  }

  async get(canceller?: Canceller): Promise<WorkTimeTrack | null> {
    return this.mapSingle(await this.broker.get(canceller));
  }

  /** Brings the user's work time to what the server knows. */
  async assignToUser(user: User, canceller?: Canceller): Promise<User> {
    const state = (this.latest = this.told = { user });
    const running = await this.get(canceller);
    if (this.latest === state) user.timeTrack = running;
    void this.persist();
    return user;
  }

  /** A step that an earlier login has left: when this one began, the server did not know it. */
  private onArrival(): void {
    if (!this.told || this.latest !== this.told) return;
    this.latest = this.told = { user: this.told.user };
    void this.askServer(this.latest);
  }

  /**
   * Stores a change once its request is safe: otherwise a phone that dies in between would show as clocked what the
   * server never hears of. Nobody is told before: it would stand still after a restart.
   */
  private async confirm<T>(request: Promise<T>, change: Change): Promise<T> {
    this.latest = change;
    try {
      const sent = await request;
      await this.persist(change.changed);
      return sent;
    } catch (failure) {
      change.undo();
      if (change.canceller) void this.askServer(change);
      throw failure;
    }
  }

  /** Perhaps only the answer was lost. Asks again when there is a connection, as long as it matters. */
  private async askServer(state: State): Promise<void> {
    const { user } = state;
    const matters = () => this.latest === state && this.users.getCurrent() === user;
    try {
      const running = await this.get();
      if (!matters()) return;
      user.timeTrack = running;
      this.shifts.updateCases();
      void this.persist();
      const { WORK_TIME_TRACK_START, WORK_TIME_TRACK_STOP } = this.hooks.HOOK;
      this.hooks.execute(running ? WORK_TIME_TRACK_START : WORK_TIME_TRACK_STOP);
    } catch {
      onNextAnswer(() => void (matters() && this.askServer(state)));
    }
  }

  /** It is clocked in any case. */
  private async persist(changed?: Model): Promise<void> {
    try {
      await this.users.update(changed ?? 'timeTrack');
    } catch (error) {
      this.log.warn('The work time is not stored', error);
    }
  }

  private currentUser(): User {
    const user = this.users.getCurrent();
    if (!user) throw new NoUserSession();
    return user;
  }

  private runningTime(): { user: User; track: WorkTimeTrack } {
    const user = this.currentUser();
    if (!user.timeTrack) throw new NotRunning();
    return { user, track: user.timeTrack };
  }
}
