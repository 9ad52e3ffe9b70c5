/*
 * Logs a user in by card or by password, and logs him out again. Login first finds the user, then
 * tests his right to the app and his zones, and only then opens a session and notes activity, so a
 * refused login leaves neither behind. The new token goes out on the call, as the result itself is
 * null.
 */
import type { User } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';

export const loginRoutes: Route[] = [
  { method: 'POST', path: 'auth/app', open: true, handle: logIn },
  { method: 'POST', path: 'auth/logout', handle: logOut },
  { method: 'GET', path: 'auth/check', handle: () => null },
];

function logIn(call: Call): null {
  // A tag_id in the body decides for the card; username and password are then not looked at.
  const user = call.body.text('tag_id') ? ownerOfCard(call) : userByPassword(call);
  if (!user.mayUseApp) throw new Refusal('MISSING_PERMISSIONS');
  if (!user.zoneIds.length) throw new Refusal('NOT_ALLOWED', 'no group assignments');
  call.newToken = call.server.sessions.open(user.id);
  call.server.timeAlarms.noteActivity(user.id, call.arrived);
  return null;
}

function ownerOfCard({ body, company }: Call): User {
  const owner = company.users.find((user) => user.authCardTagId === body.text('tag_id'));
  if (!owner) throw new Refusal('IDENTITY_CARD_INVALID');
  return owner;
}

function userByPassword({ body, company }: Call): User {
  const user = company.users.find((one) => one.username === body.text('username'));
  if (!user || user.password !== body.text('password')) throw new Refusal('INVALID_CREDENTIALS');
  return user;
}

function logOut({ server, token = '', user }: Call): null {
  server.timeAlarms.end(user.id);
  server.sessions.close(token);
  return null;
}
