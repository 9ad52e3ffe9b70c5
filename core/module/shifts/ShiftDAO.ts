import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { nextShiftCases } from 'core/module/shifts/nextShiftCases';
import { ShiftBroker, ShiftTaskRecord } from 'core/module/shifts/ShiftBroker';
import { PREMATURE_START_MS, ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseMapper } from 'core/module/shifts/ShiftCaseMapper';
import { ShiftSessionStorage } from 'core/module/shifts/ShiftSessionStorage';
import { Job } from 'core/module/task/job/Job';
import type { Task } from 'core/module/task/Task';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import { Tour } from 'core/module/task/tour/Tour';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { dayjs } from 'core/utils/helpers/dayjs';
import { DAO } from 'core/utils/http/DAO';
import { ResultResolverService } from 'core/utils/http/ResultResolverService';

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

  /** The user's own shifts that are not over, the next one first. */
  async fetchMyShiftCases(canceller?: PromiseLike<unknown>): Promise<ShiftCase[]> {
    const records = this.resolver.resolve(await this.broker.fetchMyShiftCases(canceller));
    const ahead = records.map((record) => this.mapper.map(record)).filter(({ end }) => end.diff! > 0);
    const cases = _.sortBy(ahead, [({ start }) => start.stamp]);
    await this.fetchTasks(cases, canceller);
    void this.session.set(cases);
    return this.updateCases(cases);
  }

  /** Loads tours and jobs of the shifts that come next. Goes without those that cannot be loaded. */
  async fetchTasks(cases: ShiftCase[], canceller?: PromiseLike<unknown>): Promise<void> {
    const user = this.users.getCurrent();
    if (!user || !this.devices.getSettings()) return;
    for (const { shift } of nextShiftCases(cases, user)) {
      try {
        shift!.tours = (await this.broker.fetchTours(shift!.id, canceller)).map((record) => new Tour(fieldsOf(record)));
        shift!.jobs = (await this.broker.fetchJobs(shift!.id, canceller)).map((record) => new Job(fieldsOf(record)));
      } catch {
        continue; // the shift itself can be worked without the list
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

  /** Marks the shifts for which the running work time counts; by default among those of the user. */
  updateCases<T extends ShiftCase[] | undefined>(cases = this.session.get() as T): T {
    const workTime = this.users.getCurrent()?.timeTrack;
    if (!workTime) return cases;
    const since = dayjs.utc(workTime.start).valueOf();
    for (const one of cases ?? []) one.tick();
    const worked = (cases ?? []).filter(
      ({ canBeStarted, start }) => canBeStarted && start.stamp! - PREMATURE_START_MS < since,
    );
    for (const one of worked) one.started = true;
    workTime.shiftCases = worked;
    return cases;
  }
}

function fieldsOf({ id, name, groups }: ShiftTaskRecord): Pick<Task, 'id' | 'name' | 'assignment'> {
  const zones = groups.map((group) => ({ id: group.id, name: group.name, parent: { name: group.customer.name } }));
  return { id, name, assignment: { zones, checkpoints: [] } };
}
