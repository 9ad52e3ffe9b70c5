/*
 * Gives a guard his shifts, and the tours and jobs planned for one of them. A Shift holds the plan
 * with its site, notes and tasks, and a ShiftCase one working of it with the guards assigned;
 * shiftCaseRecord joins the two. The routes for open shifts and swaps build their answers with the
 * same functions, so a change to the record's form reaches them too.
 */
import { byId, type Company } from 'server/company/Company';
import type { Shift, ShiftCase } from 'server/company/shifts';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Refusal } from 'server/http/Refusal';
import { resultSet } from 'server/http/resultSet';
import type { Route } from 'server/http/Route';

export const shiftRoutes: Route[] = [
  { method: 'GET', path: 'myshifts', module: 'roster', handle: listOwnShifts },
  {
    method: 'GET',
    path: 'shift/:shiftId/tours',
    module: 'roster',
    // Only the list to read differs between tours and jobs; tasks calls this after it has found
    // the user on the shift.
    handle: (call) => tasks(call, (shift) => shift.tourIds.map((id) => byId(call.company.tours, id))),
  },
  {
    method: 'GET',
    path: 'shift/:shiftId/jobs',
    module: 'roster',
    handle: (call) => tasks(call, (shift) => shift.jobIds.map((id) => byId(call.company.jobs, id))),
  },
];

function site(company: Company, { zoneId }: Shift) {
  const zone = byId(company.zones, zoneId);
  return { id: zone.id, name: zone.name, customer: byId(company.customers, zone.customerId) };
}

/**
 * The case has no name or site of its own, so both come from its shift. Ids of guards and
 * applicants are replaced by persons.
 */
export function shiftCaseRecord(company: Company, { shiftId, userIds, applications, ...rest }: ShiftCase) {
  const shift = byId(company.shifts, shiftId);
  const { id, name, customer } = site(company, shift);
  return {
    ...rest,
    name: shift.name,
    assigned: userIds.map((userId) => person(byId(company.users, userId))),
    applications: applications.map(({ id: applicationId, userId, status }) => ({
      id: applicationId,
      status,
      user: person(byId(company.users, userId)),
    })),
    groups: [
      { ...customer, type: 'customer' },
      { id, name, type: 'zone' },
    ],
    entities: { shift_id: shiftId },
  };
}

function listOwnShifts(call: Call) {
  return shiftList(
    call,
    call.company.shiftCases.filter(({ userIds }) => userIds.includes(call.user.id)),
  );
}

/** One page, with the plans that the shifts refer to. */
export function shiftList({ company, query }: Call, cases: ShiftCase[]) {
  const records = cases.map((one) => shiftCaseRecord(company, one));
  // Of a plan only id and notes go along; a record leads to its plan by the shift_id in its
  // entities.
  return resultSet(query, records, { shift_id: company.shifts.map(({ id, notes }) => ({ id, notes })) });
}

function tasks(call: Call, find: (shift: Shift) => { id: number; name: string }[]) {
  const { company, user } = call;
  const shift = byId(company.shifts, call.id('shiftId'));
  // The path names the plan and not a single working of it, so being assigned to one of its cases
  // is enough.
  const isOwn = company.shiftCases.some((one) => one.shiftId === shift.id && one.userIds.includes(user.id));
  if (!isOwn) throw new Refusal('NOT_ALLOWED');
  // Each task gets the site of the shift, even a tour that is walked at other sites too.
  return find(shift).map(({ id, name }) => ({ id, name, groups: [site(company, shift)] }));
}
