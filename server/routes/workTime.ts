import type { WorkTime } from 'server/company/workTimes';
import type { Call } from 'server/http/Call';
import type { Route } from 'server/http/Route';

const permission = 'app.user.timetrack';

export const workTimeRoutes: Route[] = [
  { method: 'GET', path: 'worktimetrack', handle: runningRecord },
  { method: 'POST', path: 'worktimetrack/start', permission, handle: start },
  { method: 'POST', path: 'worktimetrack/stop', permission, handle: stop },
  { method: 'POST', path: 'worktimetrack/break/start', permission, handle: startBreak },
  { method: 'POST', path: 'worktimetrack/break/stop', permission, handle: stopBreak },
];

function running({ company, user }: Call): WorkTime | undefined {
  return company.workTimes.find((one) => one.userId === user.id && !one.end);
}

function runningRecord(call: Call) {
  const workTime = running(call);
  return workTime ? { id: workTime.id, since: workTime.start, breaks: workTime.breaks } : null;
}

// The clock follows what the guard did, also when a phone tells it twice: each press leads to a state, and a press
// that finds the state reached changes nothing.

function start(call: Call): { createId: number } {
  const workTime = running(call);
  if (workTime) return { createId: workTime.id };
  const id = call.company.createId();
  call.company.workTimes.push({ id, userId: call.user.id, start: call.time, end: null, breaks: [] });
  return { createId: id };
}

function stop(call: Call): { createId: number | null } {
  stopBreak(call);
  const workTime = running(call);
  if (workTime) workTime.end = call.time;
  const last = call.company.workTimes.filter((one) => one.userId === call.user.id).at(-1);
  return { createId: last?.id ?? null };
}

function startBreak(call: Call): null {
  const workTime = running(call);
  if (workTime?.breaks.every((one) => one.end)) workTime.breaks.push({ start: call.time, end: null });
  return null;
}

function stopBreak(call: Call): null {
  const open = running(call)?.breaks.find((one) => !one.end);
  if (open) open.end = call.time;
  return null;
}
