/*
 * Answers requests about users, their passwords and their cards from the company that comes with
 * the call. Writes change the user object in place and answer null, and a Refusal is thrown before
 * anything is changed. The handlers for app.admin keep to users who share the caller's
 * parent_group_id.
 */
import { byId } from 'server/company/Company';
import { fulfils } from 'server/company/passwordRule';
import { person, type User } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';

export const userRoutes: Route[] = [
  { method: 'GET', path: 'user', handle: ({ user }) => userRecord(user) },
  { method: 'PUT', path: 'user', handle: changePassword },
  { method: 'GET', path: 'users', permission: 'app.admin', handle: listUsers },
  { method: 'PUT', path: 'user/:userId', permission: 'app.admin', handle: assignCard },
  { method: 'GET', path: 'passwd/rules', handle: ({ company }) => company.passwordRule },
  { method: 'GET', path: 'passwd/rules/default', handle: ({ company }) => company.passwordRule },
];

/**
 * Leaves out these three fields; every other field of a User, also one added later, goes out with
 * the record.
 */
function userRecord({ password: _password, mayUseApp: _mayUseApp, zoneIds: _zoneIds, ...record }: User) {
  return record;
}

function changePassword({ user, body, company }: Call): null {
  const password = Fields.needed('password', body.text('password'));
  // Checked before the assignment, so a refused password leaves the old one and the flag as they
  // were.
  if (!fulfils(company.passwordRule, password)) throw new Refusal('INVALID_PASSWORD');
  user.password = password;
  user.require_password_change = false;
  return null;
}

/** All users, or the owner of a card. */
function listUsers({ query, company, user }: Call) {
  const isColleague = (one: User) => one.parent_group_id === user.parent_group_id;
  const tagId = query.text('tagId');
  if (tagId === undefined) return company.users.filter(isColleague).map(userRecord);
  const owner = company.users.find((one) => tagId && one.authCardTagId === tagId);
  if (!owner) throw new Refusal('REQUESTED_NOT_FOUND');
  if (!isColleague(owner)) throw new Refusal('NOT_ALLOWED');
  return person(owner);
}

function assignCard(call: Call): null {
  const user = byId(call.company.users, call.id('userId'));
  const tagId = Fields.needed('authCardTagId', call.body.text('authCardTagId'));
  // The user's own card is passed over, so assigning it again works. An empty tagId never counts
  // as taken, so several users can be without a card.
  const taken = call.company.users.some((other) => other !== user && tagId && other.authCardTagId === tagId);
  if (taken || user.parent_group_id !== call.user.parent_group_id) throw new Refusal('NOT_ALLOWED');
  user.authCardTagId = tagId;
  return null;
}
