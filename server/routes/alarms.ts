/*
 * Stores an alarm from a phone, as a test or a manual one, under the user who sent it.
 */
import type { Call } from 'server/http/Call';
import type { Route } from 'server/http/Route';

export const alarmRoutes: Route[] = [{ method: 'POST', path: 'alarms', handle: report }];

function report({ company, user, body, time }: Call): null {
  const kind = body.flag('isTest') ? 'test' : 'manual';
  company.alarms.push({ id: company.createId(), userId: user.id, time, kind });
  return null;
}
