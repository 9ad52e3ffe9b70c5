/*
 * Makes ShiftCase models out of the server's records: `map` for a plain shift, and `mapSwap`,
 * which builds on it, for one that is offered in a swap request. Both look up the current user at
 * the time of the call, because the result tells whether he has applied himself. Nothing is loaded
 * or stored here.
 */
import { Injectable, inject } from '@angular/core';
import { Shift } from 'core/module/shifts/Shift';
import type { ShiftCaseRecord, SwapRecord } from 'core/module/shifts/ShiftBroker';
import { ShiftCase, ShiftTime } from 'core/module/shifts/ShiftCase';
import { SwapRequest } from 'core/module/shifts/SwapRequest';
import { UserApplication } from 'core/module/shifts/UserApplication';
import { Status } from 'core/module/status/Status';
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
    const applications = record.applications?.map(
      ({ id, status, user }) => new UserApplication({ id, status: this.statuses.map(status), user }),
    );
    // The very object from the list, so that it can be left out below by identity. Of three
    // applicants for a single place, the user among them, two stay in the list and
    // `ownApplication` keeps his.
    const own = applications?.find(({ user }) => user?.id === this.users.getCurrent()?.id);
    const groups = record.groups?.filter(({ type }) => !UNNAMED_GROUPS.includes(type)) ?? [];
    return new ShiftCase({
      id: record.id,
      notes: record.notes,
      start: timeOf(record.start),
      end: timeOf(record.end),
      // Where one is enough, it tells how many others want the shift.
      applications: record.required_workers === 1 ? applications?.filter((one) => one !== own) : applications,
      ownApplication: own,
      assignedTo: record.assigned ?? undefined,
      shift: new Shift({
        id: definition?.id,
        notes: definition?.notes,
        name: record.name,
        requiredWorkers: record.required_workers,
        groups: groups.map((group) => _.pick(group, ['id', 'name', 'type'])),
      }),
    });
  }

  /** The shift that somebody wants to give away, with his request. */
  mapSwap({ shiftCase, toUser, editor, applications, ...request }: SwapRecord): ShiftCase {
    const userId = this.users.getCurrent()?.id;
    const receiver = toUser ?? undefined;
    // Left unset rather than false when he has not applied.
    const applied = applications?.some(({ user }) => user?.id === userId) || undefined;
    const status = this.statuses.map(request.status);
    // For the server it waits for the office, for the user it waits for somebody to take it.
    const isFree = status === Status.PENDING && !receiver && !applied;
    // A pending request to everybody becomes proposed. It stays pending once the user has applied
    // or when a colleague is named, and other statuses pass unchanged.
    const swapRequest = new SwapRequest({
      ..._.pick(request, ['id', 'reason', 'created', 'user']),
      receiver,
      editor: editor ?? undefined,
      applied,
      status: isFree ? Status.PROPOSED : status,
    });
    // Without `entities` the shift gets neither id nor notes, and its groups are an empty list;
    // name and number of workers remain.
    return Object.assign(this.map({ ...shiftCase, groups: [], entities: {} }), { swapRequest });
  }
}

function timeOf(iso: string): ShiftTime {
  // Text without an offset is read as UTC. `diff` is left to `ShiftCase.tick`, which works it out
  // from `stamp`.
  return { iso, stamp: dayjs.utc(iso).valueOf() };
}
