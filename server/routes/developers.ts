import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import type { Route } from 'server/http/Route';

/** For phones whose configuration names this server as `dev.http.url.injects`. */
export const developerRoutes: Route[] = [
  { method: 'POST', path: 'debug/log', open: true, handle: takeConsoleLine },
  { method: 'GET', path: 'debug/injects', open: true, handle: giveCommand },
];

function takeConsoleLine({ server, body, time }: Call): null {
  const type = Fields.needed('type', body.text('type'));
  server.remoteConsole.lines.push({ time, type, message: body.text('message') ?? '' });
  return null;
}

function giveCommand({ server, query, gone }: Call): Promise<string | null> {
  return server.remoteConsole.nextOrder(Fields.needed('id', query.text('id')), gone);
}
