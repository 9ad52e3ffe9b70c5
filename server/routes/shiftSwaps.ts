/*
 * Lets guards pass on their shifts and apply for those that lack people. An offer to one colleague
 * starts as PROPOSED and becomes PENDING or REJECTED by his answer; an offer to all starts as
 * PENDING and gathers applicants. What PENDING means thus depends on toUserId, and the two must be
 * read together. The handlers change requests and applications only: who is on a shift stays as it
 * was.
 */
import { byId, type Company } from 'server/company/Company';
import type { ShiftCase, SwapRequest } from 'server/company/shifts';
import { person, type User } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { shiftCaseRecord, shiftList } from 'server/routes/shifts';

const SWAP = 'shiftcase/:shiftCaseId/swap/:swapId';

/** Shifts that change hands, and those that nobody has yet. */
export const shiftSwapRoutes: Route[] = [
  { method: 'GET', path: 'shiftcases/exchange', module: 'roster', handle: listOpenShifts },
  { method: 'POST', path: 'shiftcase/:shiftCaseId/applications', module: 'roster', handle: applyForShift },
  { method: 'GET', path: 'shiftcases/availableUsers', module: 'roster', handle: ({ company }) => colleagues(company) },
  { method: 'GET', path: 'shiftcases/swaps', module: 'roster', handle: listSwaps },
  { method: 'POST', path: 'shiftcase/:shiftCaseId/swap', module: 'roster', handle: offerShift },
  { method: 'DELETE', path: SWAP, module: 'roster', handle: withdrawOffer },
  { method: 'POST', path: `${SWAP}/accept`, module: 'roster', handle: (call) => answerOffer(call, 'PENDING') },
  { method: 'POST', path: `${SWAP}/reject`, module: 'roster', handle: (call) => answerOffer(call, 'REJECTED') },
  { method: 'POST', path: `${SWAP}/apply`, module: 'roster', handle: applyForSwap },
];

function listOpenShifts(call: Call) {
  // Whoever is on the shift already does not see it here; whoever has merely applied still does.
  const open = call.company.shiftCases.filter((one) => isOpen(call, one) && !one.userIds.includes(call.user.id));
  return shiftList(call, open);
}

function isOpen({ time }: Call, { end, userIds, required_workers }: ShiftCase): boolean {
  // The end counts, not the start, so a running shift is still open. With 2 required workers and
  // one assigned it is open, with two it is full; applications take no place.
  return end > time && userIds.length < required_workers;
}

function applyForShift(call: Call): { createId: number } {
  const { company, user } = call;
  const shiftCase = shiftCaseOf(call);
  const { userIds, applications } = shiftCase;
  // An earlier application counts whatever its status, so there is one per user and shift at most.
  const hasApplied = applications.some(({ userId }) => userId === user.id);
  if (!isOpen(call, shiftCase) || userIds.includes(user.id) || hasApplied) throw new Refusal('NOT_ALLOWED');
  const id = company.createId();
  applications.push({ id, userId: user.id, status: 'PENDING' });
  return { createId: id };
}

/** Whoever asks is among them. */
function colleagues({ users }: Company) {
  return users.filter(({ modules, mayUseApp }) => modules.roster.activated && mayUseApp).map(person);
}

function listSwaps({ company, user }: Call) {
  return company.swapRequests
    .filter((request) => concerns(request, user))
    .map((request) => swapRecord(company, request));
}

/** One that is open to all concerns the others until it is decided. */
function concerns({ userId, toUserId, applicantIds, status }: SwapRequest, user: User): boolean {
  // Without toUserId the offer is to all.
  const isForAll = toUserId === undefined && status === 'PENDING';
  // The one who offers, the one asked and the applicants still see the request after the decision.
  // An undefined toUserId in this list matches nobody.
  return isForAll || [userId, toUserId, ...applicantIds].includes(user.id);
}

function swapRecord(company: Company, { shiftCaseId, userId, toUserId, editorId, applicantIds, ...rest }: SwapRequest) {
  // An offer to all has no addressee, and one that is not yet decided has no editor; both then
  // stay undefined.
  const someone = (id?: number) => (id === undefined ? undefined : person(byId(company.users, id)));
  return {
    ...rest,
    user: someone(userId),
    toUser: someone(toUserId),
    editor: someone(editorId),
    applications: applicantIds.map((id) => ({ user: { id } })),
    shiftCase: shiftCaseRecord(company, byId(company.shiftCases, shiftCaseId)),
  };
}

function offerShift(call: Call): { createId: number } {
  const { company, user, body, time } = call;
  const shiftCase = shiftCaseOf(call);
  const toUserId = body.number('userId');
  // A request in the list counts whatever its status, so a shift has one at most.
  const isOffered = company.swapRequests.some(({ shiftCaseId }) => shiftCaseId === shiftCase.id);
  const isOwn = shiftCase.userIds.includes(user.id);
  // The offer must come from someone on the shift, before its end, and cannot go to himself.
  if (!isOwn || isOffered || shiftCase.end < time || toUserId === user.id) throw new Refusal('NOT_ALLOWED');
  // The record found is not used: the lookup is there for an id that is not among the colleagues
  // who have the roster and the app.
  if (toUserId !== undefined) byId(colleagues(company), toUserId);
  const id = company.createId();
  // The reason is read before push runs, so if Fields.needed throws, the list is unchanged. The
  // status follows from the addressee: one colleague has to answer first, hence PROPOSED, while an
  // offer to all can take applications at once.
  company.swapRequests.push({
    id,
    shiftCaseId: shiftCase.id,
    userId: user.id,
    toUserId,
    applicantIds: [],
    reason: Fields.needed('reason', body.text('reason')),
    created: time,
    status: toUserId === undefined ? 'PENDING' : 'PROPOSED',
  });
  return { createId: id };
}

function withdrawOffer(call: Call): null {
  const { company, user } = call;
  const request = swapOf(call);
  // An offer to one colleague can be withdrawn only until he answers. One to all is never taken in
  // this sense, so there just the editor's decision ends the right to withdraw, and applicants do
  // not.
  const isTaken = request.toUserId !== undefined && request.status !== 'PROPOSED';
  if (request.userId !== user.id || request.editorId !== undefined || isTaken) throw new Refusal('NOT_ALLOWED');
  // indexOf compares by identity, so swapOf has to hand out the object from the list itself. For a
  // copy it would give -1, and splice would remove the last request instead.
  company.swapRequests.splice(company.swapRequests.indexOf(request), 1);
  return null;
}

/** Only whom it is offered to, and only once. */
function answerOffer(call: Call, status: SwapRequest['status']): null {
  const request = swapOf(call);
  if (request.toUserId !== call.user.id || request.status !== 'PROPOSED') throw new Refusal('NOT_ALLOWED');
  // Accepting leads to PENDING, not to the new guard: the shift keeps its userIds until the office
  // approves.
  request.status = status;
  return null;
}

function applyForSwap(call: Call): null {
  const { userId, toUserId, applicantIds, status } = swapOf(call);
  const isFree = toUserId === undefined && status === 'PENDING';
  // The one who offers cannot apply for his own shift, and nobody can apply twice.
  if (!isFree || [userId, ...applicantIds].includes(call.user.id)) throw new Refusal('NOT_ALLOWED');
  // This is the request's own array, so the push changes the request although its fields were
  // taken apart above.
  applicantIds.push(call.user.id);
  return null;
}

function shiftCaseOf(call: Call): ShiftCase {
  return byId(call.company.shiftCases, call.id('shiftCaseId'));
}

function swapOf(call: Call): SwapRequest {
  const request = byId(call.company.swapRequests, call.id('swapId'));
  // The request is found by its own id alone, so the shift in the path must be compared as well: a
  // swap of shift 2008 is not found under shift 2012.
  if (request.shiftCaseId !== call.id('shiftCaseId')) throw new Refusal('REQUESTED_NOT_FOUND');
  return request;
}
