import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { mergeShiftCases } from 'core/module/shifts/mergeShiftCases';
import { nextShiftCases } from 'core/module/shifts/nextShiftCases';
import { ShiftBroker, ShiftCaseRecord, ShiftTaskRecord } from 'core/module/shifts/ShiftBroker';
import { PREMATURE_START_MS, ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseMapper } from 'core/module/shifts/ShiftCaseMapper';
import { ShiftSessionStorage } from 'core/module/shifts/ShiftSessionStorage';
import { SwapRequest } from 'core/module/shifts/SwapRequest';
import { UserApplication } from 'core/module/shifts/UserApplication';
import { Status, type StatusValue } from 'core/module/status/Status';
import { Job } from 'core/module/task/job/Job';
import type { Task } from 'core/module/task/Task';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import { Tour } from 'core/module/task/tour/Tour';
import type { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { dayjs } from 'core/utils/helpers/dayjs';
import { DAO } from 'core/utils/http/DAO';
import { type EntityReply, ResultResolverService } from 'core/utils/http/ResultResolverService';
import { Log } from 'core/utils/log/Log';

type Canceller = PromiseLike<unknown>;

/** How many tasks of a shift are still to be done; not set for a kind that the shift does not have. */
export interface UnfinishedTasks {
  tours?: number;
  jobs?: number;
}

@Injectable({ providedIn: 'root' })
export class ShiftDAO extends DAO {
  private readonly broker = inject(ShiftBroker);
  private readonly devices = inject(DeviceDAO);
  private readonly history = inject(TaskHistoryStorage);
  private readonly log = inject(Log);
  private readonly mapper = inject(ShiftCaseMapper);
  private readonly resolver = inject(ResultResolverService);
  private readonly session = inject(ShiftSessionStorage);
  private readonly users = inject(UserDAO);

  /** Those that the last fetch has brought; nothing before. */
  list(): ShiftCase[] | undefined {
    return this.updateCases();
  }

  /** The shifts that the user works now, else those that he works next. */
  getNext(): ShiftCase[] {
    const user = this.users.getCurrent();
    return user ? nextShiftCases(this.list(), user) : [];
  }

  /** The shift as it is held now: a fetch puts new ones in the place of the old. */
  current(shiftCase: ShiftCase): ShiftCase {
    return this.session.get()?.find(({ id }) => id === shiftCase.id) ?? shiftCase;
  }

  mapCase(record: ShiftCaseRecord): ShiftCase {
    return this.mapper.map(record);
  }

  /** Nothing when the office has taken it back. */
  find(shiftId: number | undefined): ShiftCase | undefined {
    return this.list()?.find(({ id }) => id === shiftId);
  }

  /** The user's own shifts that are not over, the next one first. */
  fetchMyShiftCases(canceller?: Canceller): Promise<ShiftCase[]> {
    return this.load(() => this.loadOwn(canceller));
  }

  /** The user's own shifts, those that others want to give away, and those that nobody has yet. */
  fetchShiftCases(canceller?: Canceller): Promise<ShiftCase[]> {
    return this.load(async () => {
      const cases = await this.loadOwn(canceller);
      const swaps = await this.broker.fetchSwapRequests(canceller);
      mergeShiftCases(
        cases,
        swaps.map((record) => this.mapper.mapSwap(record)),
      );
      return mergeShiftCases(cases, this.mapAhead(await this.broker.fetchOpenShifts(canceller)));
    });
  }

  /** For the list on the screen: who asks twice joins the first load, and `cancel('fetchShiftCases')` ends it. */
  refresh(): Promise<ShiftCase[]> {
    return this.makeCancellable<ShiftDAO, 'fetchShiftCases'>(this, 'fetchShiftCases');
  }

  /** Those who can take a shift of the user. */
  async fetchAvailableUsers(canceller?: Canceller): Promise<Partial<User>[]> {
    const users = await this.broker.fetchAvailableUsers(canceller);
    return (users ?? []).filter(({ id }) => id !== this.users.getCurrent()?.id);
  }

  /** Without a colleague the shift is offered to everybody. */
  async requestSwap(
    shiftCase: ShiftCase,
    reason: string,
    receiver?: Partial<User>,
    canceller?: Canceller,
  ): Promise<SwapRequest> {
    const id = await this.broker.requestSwap(shiftCase.id, reason, receiver?.id, canceller);
    const [user, created] = [this.users.getCurrent(), new Date().toISOString()];
    const swapRequest = new SwapRequest({ id, created, reason, user, receiver, status: Status.PROPOSED });
    this.change(shiftCase, (one) => (one.swapRequest = swapRequest));
    return swapRequest;
  }

  async applyForShiftCase(shiftCase: ShiftCase, canceller?: Canceller): Promise<UserApplication> {
    const id = await this.broker.applyForShiftCase(shiftCase.id, canceller);
    const application = new UserApplication({ id, user: this.users.getCurrent() });
    this.change(shiftCase, (one) => {
      one.applications = [...(one.applications ?? []), application];
      one.ownApplication = application;
    });
    return application;
  }

  async deleteSwap(shiftCase: ShiftCase, canceller?: Canceller): Promise<void> {
    await this.broker.deleteSwap(shiftCase.id, shiftCase.swapRequest!.id, canceller);
    this.change(shiftCase, (one) => (one.swapRequest = undefined));
  }

  rejectSwap(shiftCase: ShiftCase, canceller?: Canceller): Promise<void> {
    return this.answerSwap('rejectSwap', Status.REJECTED, shiftCase, canceller);
  }

  applyToSwap(shiftCase: ShiftCase, canceller?: Canceller): Promise<void> {
    return this.answerSwap('applyToSwap', Status.PENDING, shiftCase, canceller);
  }

  acceptSwap(shiftCase: ShiftCase, canceller?: Canceller): Promise<void> {
    return this.answerSwap('acceptSwap', Status.PENDING, shiftCase, canceller);
  }

  /** Loads tours and jobs of the shifts that come next. Goes without those that cannot be loaded. */
  async fetchTasks(cases: ShiftCase[], canceller?: Canceller): Promise<void> {
    const user = this.users.getCurrent();
    if (!user || !this.devices.getSettings()) return;
    for (const one of nextShiftCases(cases, user)) {
      const { shift } = one;
      try {
        shift!.tours = (await this.broker.fetchTours(shift!.id, canceller)).map((record) => new Tour(fieldsOf(record)));
        shift!.jobs = (await this.broker.fetchJobs(shift!.id, canceller)).map((record) => new Job(fieldsOf(record)));
      } catch {
        // Those that were loaded before are better than none.
        const known = this.current(one).shift;
        shift!.tours ??= known?.tours;
        shift!.jobs ??= known?.jobs;
      }
    }
  }

  /** Gives the tasks of a shift what was done of them in it. */
  findAndAssignTaskCases(shiftCase: ShiftCase): UnfinishedTasks {
    const { tours, jobs } = shiftCase.shift ?? {};
    const count = (tasks: Task[] | undefined) => {
      for (const task of tasks ?? []) {
        const done = this.history.find(task)?.filter((one) => shiftCase.isRelevantTaskCase(one));
        task.cases = done?.length ? done : undefined;
      }
      return tasks?.length ? tasks.filter(({ cases }) => !cases).length : undefined;
    };
    return { tours: count(tours), jobs: count(jobs) };
  }

  /** Marks the shifts for which the running work time counts, and no others; by default among all that are held. */
  updateCases<T extends ShiftCase[] | undefined>(cases = this.session.get() as T): T {
    const workTime = this.users.getCurrent()?.timeTrack;
    const since = workTime ? dayjs.utc(workTime.start).valueOf() : -Infinity;
    for (const one of cases ?? []) {
      one.tick();
      one.started = (one.canBeStarted && one.start.stamp! - PREMATURE_START_MS < since) || undefined;
    }
    if (workTime) workTime.shiftCases = (cases ?? []).filter(({ started }) => started);
    return cases;
  }

  /** All loads fill the same list: of those that overlap, the one begun last stays. */
  private async load(load: () => Promise<ShiftCase[]>): Promise<ShiftCase[]> {
    await this.loadLatest('shiftCases', load, (cases) => void this.session.set(cases));
    return this.updateCases() ?? [];
  }

  private async loadOwn(canceller?: Canceller): Promise<ShiftCase[]> {
    const cases = this.mapAhead(await this.broker.fetchMyShiftCases(canceller));
    await this.fetchTasks(cases, canceller);
    return cases;
  }

  private mapAhead(reply: EntityReply<ShiftCaseRecord>): ShiftCase[] {
    const cases = this.resolver.resolve(reply).map((record) => this.mapper.map(record));
    return _.sortBy(
      cases.filter(({ end }) => end.diff! > 0),
      [({ start }) => start.stamp],
    );
  }

  private async answerSwap(
    answer: 'rejectSwap' | 'applyToSwap' | 'acceptSwap',
    status: StatusValue,
    shiftCase: ShiftCase,
    canceller?: Canceller,
  ): Promise<void> {
    await this.broker[answer](shiftCase.id, shiftCase.swapRequest!.id, canceller);
    this.change(shiftCase, ({ swapRequest }) => {
      if (swapRequest) swapRequest.status = status;
    });
  }

  /** What the server has accepted is seen at once, also when the list cannot be loaded anew. */
  private change(shiftCase: ShiftCase, change: (current: ShiftCase) => void): void {
    const current = this.current(shiftCase);
    change(current);
    this.session.updateModel(current).catch((error: unknown) => void this.log.debug('Shift not stored', error));
  }
}

function fieldsOf({ id, name, groups }: ShiftTaskRecord): Pick<Task, 'id' | 'name' | 'assignment'> {
  const zones = groups.map((group) => ({ id: group.id, name: group.name, parent: { name: group.customer.name } }));
  return { id, name, assignment: { zones, checkpoints: [] } };
}
