import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { nextShiftCases } from 'core/module/shifts/nextShiftCases';
import type { ShiftTask } from 'core/module/shifts/Shift';
import { ShiftBroker, ShiftTaskRecord } from 'core/module/shifts/ShiftBroker';
import { PREMATURE_START_MS, ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseMapper } from 'core/module/shifts/ShiftCaseMapper';
import { ShiftSessionStorage } from 'core/module/shifts/ShiftSessionStorage';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { dayjs } from 'core/utils/helpers/dayjs';
import { DAO } from 'core/utils/http/DAO';
import { ResultResolverService } from 'core/utils/http/ResultResolverService';

@Injectable({ providedIn: 'root' })
export class ShiftDAO extends DAO {
  private readonly broker = inject(ShiftBroker);
  private readonly devices = inject(DeviceDAO);
  private readonly mapper = inject(ShiftCaseMapper);
  private readonly resolver = inject(ResultResolverService);
  private readonly session = inject(ShiftSessionStorage);
  private readonly users = inject(UserDAO);

  /** Those that the last fetch has brought; nothing before. */
  list(): ShiftCase[] | undefined {
    return this.updateCases(this.session.get());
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
        shift!.tours = (await this.broker.fetchTours(shift!.id, canceller)).map(taskOf);
        shift!.jobs = (await this.broker.fetchJobs(shift!.id, canceller)).map(taskOf);
      } catch {
        continue; // the shift itself can be worked without the list
      }
    }
  }

  /** Marks the shifts for which the running work time counts. */
  updateCases<T extends ShiftCase[] | undefined>(cases: T): T {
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

function taskOf({ id, name, groups }: ShiftTaskRecord): ShiftTask {
  const zones = groups.map((group) => ({ id: group.id, name: group.name, parent: { name: group.customer.name } }));
  return { id, name, assignment: { zones } };
}
