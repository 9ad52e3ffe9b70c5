import type { Call } from 'server/http/Call';
import type { Route } from 'server/http/Route';
import { Clock } from 'server/routes/clock';

// Without any permission: that only decides whether the app has a button for it. A checkpoint or an identity card
// clocks everybody.
export const workTimeRoutes: Route[] = [
  { method: 'GET', path: 'worktimetrack', handle: (call) => clock(call).runningRecord() },
  { method: 'GET', path: 'worktimetracks/result', handle: (call) => clock(call).list() },
  { method: 'POST', path: 'worktimetrack/start', handle: (call) => clock(call).start() },
  { method: 'POST', path: 'worktimetrack/stop', handle: (call) => clock(call).stop() },
  { method: 'POST', path: 'worktimetrack/break/start', handle: (call) => clock(call).startBreak() },
  { method: 'POST', path: 'worktimetrack/break/stop', handle: (call) => clock(call).endBreak() },
];

function clock(call: Call) {
  return new Clock(call, call.company.workTimes, { userId: call.user.id });
}
