/*
 * Shows which jobs and tours come due at the user's sites, and in a second route the reminders for
 * them. Both start from tasksOf, which brings jobs and tours into one form and drops those without
 * a schedule or without a site of the user. The window functions then turn schedule, present time
 * and times done into occurrences or reminders. The tree is built from the same tasks, so its
 * leaves can be matched with the records by type and id.
 */
import type { Company } from 'server/company/Company';
import type { Schedule } from 'server/company/Schedule';
import type { Call } from 'server/http/Call';
import type { Route } from 'server/http/Route';
import { timesDone } from 'server/routes/jobRecord';
import { timesWalked } from 'server/routes/tourCases';
import { remindersOf, ruleOf, windowsOf } from 'server/routes/windows';

/** What comes due at the user's sites. */
interface Task {
  id: number;
  name: string;
  description: string;
  type: 'jobs' | 'tours';
  schedule: Schedule;
  /**
   * Only those sites that the user has too; tasksOf lets no task through with none.
   */
  zoneIds: number[];
  /**
   * Without one, the task stands directly under its site in the tree.
   */
  checkpointId?: number;
  /**
   * For a tour these are the times when walks were begun, not when they ended.
   */
  done: string[];
}

export const scheduleRoutes: Route[] = [
  {
    method: 'GET',
    path: 'app/schedule',
    handle: (call) => {
      const tasks = tasksOf(call);
      const records = tasks.map((task) => ({
        ...recordOf(task),
        scheduleRules: [ruleOf(task.schedule)],
        occurrences: windowsOf(task.schedule, call.server.now(), task.done),
      }));
      return { tasks: records, tree: treeOf(call.company, tasks) };
    },
  },
  {
    method: 'GET',
    path: 'app/schedule/notifications',
    handle: (call) => {
      // The test is for undefined because 0 minutes is a reminder as well.
      const tasks = tasksOf(call).filter(({ schedule }) => schedule.remindMinutes !== undefined);
      // A task can give several windows or none; task_id leads from each back to its task.
      const notifications = tasks.flatMap(({ id, schedule, done }) =>
        remindersOf(schedule, call.server.now(), done).map((window) => ({ ...window, task_id: id })),
      );
      return { tasks: tasks.map(recordOf), notifications, tree: treeOf(call.company, tasks) };
    },
  },
];

function recordOf({ id, name, description, type }: Task) {
  return { id, name, description, type };
}

function tasksOf({ company, user }: Call): Task[] {
  // A job has one site and a tour several, so the one is put into a list to let both pass the same
  // filter below.
  const jobs = company.jobs.map(({ zoneId, ...job }) => {
    return { ...job, type: 'jobs' as const, zoneIds: [zoneId], done: timesDone(company, job.id) };
  });
  const tours = company.tours.map((tour) => {
    return { ...tour, type: 'tours' as const, done: timesWalked(company, tour.id) };
  });
  return [...jobs, ...tours].flatMap((task) => {
    // A tour at sites 11, 12 and 13 keeps only [12] for a user who has just 12, and so appears
    // nowhere else in his tree.
    const zoneIds = task.zoneIds.filter((id) => user.zoneIds.includes(id));
    // An empty list makes flatMap drop the task. Naming the schedule again tells the compiler that
    // it is present from here on.
    return task.schedule && zoneIds.length ? [{ ...task, schedule: task.schedule, zoneIds }] : [];
  });
}

/** Customers with their sites, these with their checkpoints; each task stands where it can be done. */
function treeOf(company: Company, tasks: Task[]) {
  const leaves = (here: Task[]) => here.map(({ id, name }) => ({ type: 'task', id, name, children: [] }));
  // Customers, sites and checkpoints stay in the tree when no task falls on them; their branches
  // then end without leaves.
  return company.customers.map((customer) => ({
    type: 'customer',
    ...customer,
    children: company.zones
      .filter(({ customerId }) => customerId === customer.id)
      .map(({ id, name }) => {
        // A tour with several sites of the user shows up under each of them.
        const here = tasks.filter(({ zoneIds }) => zoneIds.includes(id));
        const checkpoints = company.checkpoints.filter(({ zoneId }) => zoneId === id);
        return {
          type: 'zone',
          id,
          name,
          children: [
            ...leaves(here.filter(({ checkpointId }) => !checkpointId)),
            ...checkpoints.map((checkpoint) => ({
              type: checkpoint.type,
              id: checkpoint.id,
              name: checkpoint.name,
              children: leaves(here.filter(({ checkpointId }) => checkpointId === checkpoint.id)),
            })),
          ],
        };
      }),
  }));
}
