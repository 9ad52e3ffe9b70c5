/*
 * Serves a user's own absences, with their comments, files and history. What he sends is read and
 * checked by requestOf; before it is stored, allowed also refuses overlaps and too much leave. The
 * length in days isn't stored but counted anew by countDays wherever it is needed. Routes that
 * name an absence find it through own, which refuses those of other users.
 */
import { type Absence, LEAVE_DAYS } from 'server/company/absences';
import { byId, type Company } from 'server/company/Company';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import { resultSet } from 'server/http/resultSet';
import type { Route } from 'server/http/Route';
import { countDays, onTheWall } from 'server/office/absenceDays';
import { changeRecords } from 'server/routes/changes';
import { commentRoutes } from 'server/routes/comments';
import { attach, attachmentRecords } from 'server/routes/files';

const routes: Omit<Route, 'module'>[] = [
  { method: 'GET', path: 'myabsences', handle: listOwn },
  { method: 'GET', path: 'myabsences/summary', handle: ({ company, user }) => leaveOf(company, user.id) },
  { method: 'GET', path: 'absencetypes', handle: ({ company }) => company.absenceTypes },
  { method: 'POST', path: 'absences/simulate', handle: simulate },
  { method: 'POST', path: 'myabsences', handle: create },
  { method: 'PUT', path: 'myabsence/:absenceId', handle: edit },
  { method: 'DELETE', path: 'myabsence/:absenceId', handle: withdraw },
  {
    method: 'GET',
    path: 'absence/:absenceId/files',
    handle: (call) => attachmentRecords(call, ({ absenceId }) => absenceId === own(call).id),
  },
  { method: 'POST', path: 'absence/:absenceId/files', handle: (call) => attach(call, { absenceId: own(call).id }) },
  {
    method: 'GET',
    path: 'absence/:absenceId/changes',
    // Going through own keeps the history of other users' absences closed.
    handle: (call) => changeRecords(call.company, own(call).history),
  },
  ...commentRoutes('absence/:absenceId', (call) => own(call).comments),
];

/**
 * The module is the same for all of them, so it is added here and not in each entry.
 */
export const absenceRoutes: Route[] = routes.map((route) => ({ ...route, module: 'roster' }));

type Request = Pick<Absence, 'typeId' | 'start' | 'end' | 'whole_day' | 'notes'>;

/**
 * Only these two block the dates for other absences and use up leave; a rejected absence does
 * neither.
 */
const counts = ({ status }: Absence) => status === 'APPROVED' || status === 'WAITING_FOR_APPROVAL';

function own(call: Call): Absence {
  const absence = byId(call.company.absences, call.id('absenceId'));
  if (absence.userId !== call.user.id) throw new Refusal('NOT_ALLOWED');
  return absence;
}

/** `created|=|from,to`, in seconds since 1970. */
function listOwn({ company, user, query }: Call) {
  // "created|=|100,200" gives 100000 and 200000 ms. Without a query `from` is 0 and `to` is
  // undefined.
  const [from, to] = (query.text('query')?.split('|=|')[1] ?? '').split(',').map((second) => Number(second) * 1000);
  // The comparisons are negated so that a missing bound lets everything through: comparing with
  // undefined or NaN is false.
  const listed = company.absences.filter(({ userId, created }) => {
    const time = Date.parse(created);
    return userId === user.id && !(time < from) && !(time > to);
  });
  // The tables go by the same names as the entities in absenceRecord, whose ids point into them.
  return resultSet(
    query,
    listed.map((absence) => absenceRecord(absence)),
    {
      absence_type_id: company.absenceTypes,
      creator_id: company.users.map(person),
      approver_id: company.users.map(person),
      rejecter_id: company.users.map(person),
    },
  );
}

/**
 * There is one decision at most, and the status tells whose it is: for a rejected absence its time
 * and user go to the rejecter's fields, otherwise to the approver's. An absence that was approved
 * without a decision has no approver.
 */
export function absenceRecord(absence: Absence) {
  const { id, start, end, whole_day, notes, status, typeId, userId, created, decision } = absence;
  const { durationDays, durationHours } = countDays(absence);
  const isRejected = status === 'REJECTED';
  return {
    ...{ id, start, end, whole_day, notes, status, durationDays, durationHours, actual_created: created },
    ...(decision && { [isRejected ? 'rejected_at' : 'approved_at']: decision.at }),
    entities: {
      absence_type_id: typeId,
      creator_id: userId,
      approver_id: isRejected ? null : (decision?.userId ?? null),
      rejecter_id: isRejected ? (decision?.userId ?? null) : null,
    },
  };
}

/** Days of leave that are spent and left; what waits for approval is spent, too. */
function leaveOf(company: Company, userId: number, except?: Absence) {
  // While an absence is edited it is left out as `except`. Otherwise its old days would count
  // against the new ones: with 2 days left, a leave of 5 days could not even be saved again as it
  // is.
  const spent = company.absences
    .filter((one) => one !== except && one.userId === userId && counts(one) && isLeave(company, one.typeId))
    .reduce((days, absence) => days + countDays(absence).durationDays, 0);
  return { VACATION: spent, VACATION_DAYS_LEFT: LEAVE_DAYS - spent };
}

function isLeave({ absenceTypes }: Company, typeId: number): boolean {
  // Compares the category, so several types can draw on the same leave.
  return byId(absenceTypes, typeId).category.name === 'VACATION';
}

/**
 * Only counts: nothing is stored, and overlaps and the leave that is left play no part.
 */
function simulate({ company, body }: Call) {
  const { durationDays, holidays } = countDays(requestOf(company, body));
  return { durationDays, holidays };
}

/** Instants come in UTC without an offset. */
function requestOf(company: Company, body: Fields, isSaved = false): Request {
  const whole_day = body.flag('wholeDay');
  const read = (name: string) => {
    const text = Fields.needed(name, body.text(name));
    if (Number.isNaN(Date.parse(text))) throw new Refusal('INVALID_REQUEST', name);
    // "2026-12-24T08:00:00" is read as UTC and becomes "2026-12-24T08:00:00.000Z". Whole days that
    // are to be saved stay as they were sent, since they mean dates and not instants.
    return whole_day && isSaved ? text : new Date(`${text}Z`).toISOString();
  };
  const [start, end] = [read('start'), read('end')];
  // Equal times pass, and must: a single whole day starts and ends on the same date.
  if (Date.parse(end) < Date.parse(start)) throw new Refusal('INVALID_REQUEST', 'end');
  // The type is looked up, so an id that belongs to no type can't get into an absence.
  const { id: typeId } = byId(company.absenceTypes, body.number('absenceTypeId'));
  return { typeId, start, end, whole_day, notes: body.text('notes') ?? '' };
}

function create(call: Call): { createId: number } {
  const { company, user, time } = call;
  // Comes before the id is drawn and anything is stored, so a refused request leaves no trace.
  const request = allowed(call);
  const id = company.createId();
  company.absences.push({
    ...request,
    ...{ id, userId: user.id, status: firstStatus(company, request), created: time, comments: [], history: [] },
  });
  return { createId: id };
}

/** What was decided on is to be decided on anew. */
function edit(call: Call): null {
  const { company, user, time } = call;
  const absence = own(call);
  const request = allowed(call, absence);
  // Has to be built before the assignment below, while the absence still holds its old values.
  // Start and end go by the names "created" and "closed" here. Comparing wall times makes two
  // spellings of the same moment equal, so they don't count as a change.
  const changes = [
    { attribute: 'created', prev: onTheWall(absence.start), new: onTheWall(request.start) },
    { attribute: 'closed', prev: onTheWall(absence.end), new: onTheWall(request.end) },
    { attribute: 'duration_days', prev: countDays(absence).durationDays, new: countDays(request).durationDays },
  ].filter(({ prev, new: after }) => prev !== after);
  // A change of the notes alone leaves no entry, as they aren't among the attributes compared.
  if (changes.length) absence.history.push({ id: company.createId(), userId: user.id, change_at: time, changes });
  Object.assign(absence, request, { status: firstStatus(company, request), decision: undefined });
  return null;
}

/**
 * A type that needs no approval is approved at once, without a decision.
 */
function firstStatus({ absenceTypes }: Company, { typeId }: Request): Absence['status'] {
  return byId(absenceTypes, typeId).requiresApproval ? 'WAITING_FOR_APPROVAL' : 'APPROVED';
}

/** Nobody is away twice, or has more leave than he is entitled to. */
function allowed({ company, user, body }: Call, edited?: Absence): Request {
  const request = requestOf(company, body, true);
  const [from, to] = spanOf(request);
  // The edited absence is left out, or it would overlap with itself.
  const others = company.absences.filter((one) => one !== edited && one.userId === user.id && counts(one));
  // Touching is allowed: an absence until 12:00 and another from 12:00 don't overlap. Whole days
  // work alike, as spanOf ends them where the next day begins.
  const overlapping = others.filter((one) => from < spanOf(one)[1] && spanOf(one)[0] < to);
  if (overlapping.length) {
    const absences = overlapping.map(({ start, end }) => ({ start: utc(start), stop: utc(end) }));
    throw new Refusal('ABSENCE_OVERLAP', { absences });
  }
  const { VACATION_DAYS_LEFT } = leaveOf(company, user.id, edited);
  // Using up the rest is fine: with 3 days left, 3 pass and 4 are refused. Other types than leave
  // have no limit.
  const isTooLong = isLeave(company, request.typeId) && countDays(request).durationDays > VACATION_DAYS_LEFT;
  if (isTooLong) throw new Refusal('NOT_ALLOWED');
  return request;
}

/** In ms since 1970; a whole day lasts until the next one begins. */
function spanOf({ start, end, whole_day }: Pick<Absence, 'start' | 'end' | 'whole_day'>): [number, number] {
  const last = new Date(end);
  // From the 24th to the 24th thus ends on the 25th. setDate counts by the calendar, so a day of
  // 23 or 25 hours at a clock change comes out right, which adding 24 hours wouldn't.
  if (whole_day) last.setDate(last.getDate() + 1);
  return [Date.parse(start), last.getTime()];
}

/**
 * Whole days are stored as they were sent, so the refusal brings every date into one form.
 */
function utc(date: string): string {
  return new Date(date).toISOString();
}

function withdraw(call: Call): null {
  const { absences } = call.company;
  // own throws before anything is removed, and it returns the very object from the list, so
  // indexOf finds it.
  absences.splice(absences.indexOf(own(call)), 1);
  return null;
}
