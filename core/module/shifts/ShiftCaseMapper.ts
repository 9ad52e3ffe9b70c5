import { Injectable, inject } from '@angular/core';
import { Shift } from 'core/module/shifts/Shift';
import type { ShiftCaseRecord } from 'core/module/shifts/ShiftBroker';
import { ShiftCase, ShiftTime } from 'core/module/shifts/ShiftCase';
import { UserApplication } from 'core/module/shifts/UserApplication';
import { StatusMapper } from 'core/module/status/StatusMapper';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { dayjs } from 'core/utils/helpers/dayjs';

/** Every shift belongs to them: naming them tells nobody anything. */
const UNNAMED_GROUPS = ['client', 'branch'];

@Injectable({ providedIn: 'root' })
export class ShiftCaseMapper {
  private readonly statuses = inject(StatusMapper);
  private readonly users = inject(UserDAO);

  map(record: ShiftCaseRecord): ShiftCase {
    const definition = record.entities?.shift;
    const groups = record.groups?.filter(({ type }) => !UNNAMED_GROUPS.includes(type)) ?? [];
    return new ShiftCase({
      id: record.id,
      notes: record.notes,
      start: timeOf(record.start),
      end: timeOf(record.end),
      applications: this.applicationsOf(record),
      assignedTo: record.assigned,
      shift: new Shift({
        id: definition?.id,
        notes: definition?.notes,
        name: record.name,
        requiredWorkers: record.required_workers,
        groups: groups.map((group) => _.pick(group, ['id', 'name', 'type'])),
      }),
    });
  }

  private applicationsOf({ applications, required_workers }: ShiftCaseRecord): UserApplication[] | undefined {
    const userId = this.users.getCurrent()?.id;
    return applications
      ?.map(({ id, status, user }) => new UserApplication({ id, status: this.statuses.map(status), user }))
      .filter(({ user }) => required_workers !== 1 || user?.id !== userId);
  }
}

function timeOf(iso: string): ShiftTime {
  const moment = dayjs.utc(iso).local();
  return { date: moment.format('YYYY-MM-DD'), time: moment.format('HH:mm'), iso, stamp: moment.valueOf() };
}
