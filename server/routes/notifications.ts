/*
 * Lets a phone wait for events, give signs of life and register its message token. A poll is
 * handed to the server's events, while the other two handlers write to the time alarms and to maps
 * of the company keyed by user id. A user has at most one site and one token there, as a new entry
 * replaces the old one.
 */
import type { Call } from 'server/http/Call';
import type { ServerEvent } from 'server/http/EventQueue';
import { Fields } from 'server/http/Fields';
import type { Route } from 'server/http/Route';

export const notificationRoutes: Route[] = [
  { method: 'PUT', path: 'notification/poll', handle: poll },
  { method: 'PUT', path: 'notifications/app', handle: takeSignOfLife },
  { method: 'POST', path: 'user/messageToken', handle: registerMessageToken },
];

/** `type` is a list such as "[memo,alarm]". */
function poll({ server, user, query, gone }: Call): Promise<ServerEvent[]> {
  // Brackets and commas fall away, so "[memo,alarm]" gives memo and alarm; without a type the list
  // is empty.
  const types = query.text('type')?.match(/\w+/g) ?? [];
  return server.events.poll(user.id, types, gone);
}

/** Without a type it is only a ping. */
function takeSignOfLife({ company, server, user, body, time }: Call): null {
  const type = body.text('type');
  if (type === 'USER::ACTIVITY') server.timeAlarms.noteActivity(user.id, Date.parse(time));
  if (type === 'USER::ZONE::ENTER') company.siteOfUser[user.id] = Fields.needed('zoneId', body.number('zoneId'));
  if (type === 'USER::ZONE::LEAVE') delete company.siteOfUser[user.id];
  return null;
}

function registerMessageToken({ company, user, body }: Call): null {
  const token = Fields.needed('token', body.text('token'));
  // A phone belongs to one user.
  for (const [id, known] of Object.entries(company.messageTokens)) {
    // Object.entries gives the ids as text, hence the Number. The user's own entry may go as well,
    // since it is written anew below.
    if (known.token === token) delete company.messageTokens[Number(id)];
  }
  company.messageTokens[user.id] = { token, language: body.text('language') };
  return null;
}
