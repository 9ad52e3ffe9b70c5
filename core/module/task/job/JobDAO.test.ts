/*
 * Checks what JobDAO hands to its broker when jobs are marked as done or not done. The broker is
 * replaced by a recorder that collects the arguments of its calls in marks, and the site lookup by
 * a fixed zone, so the tests read the reports directly without a server. Both marks and
 * localStorage are shared between the tests, and are emptied before each one.
 */
import { TestBed } from '@angular/core/testing';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Occurrence } from 'core/module/schedule/Occurrence';
import { Job } from 'core/module/task/job/Job';
import { JobBroker, type JobMark } from 'core/module/task/job/JobBroker';
import { JobDAO } from 'core/module/task/job/JobDAO';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import { Tour } from 'core/module/task/tour/Tour';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';

const [zone, checkpoint, tour, point] = [
  new Zone({ id: 11, caseLocationTrack: { job: true } }),
  new Tag({ id: 21 }),
  { id: 31 } as Tour,
  { id: 41 } as TourPoint,
];
const marks: unknown[][] = [];
const take = (...mark: unknown[]) => {
  marks.push(mark);
  return Promise.resolve(new RequestTicket());
};

beforeEach(() => {
  marks.length = 0;
  localStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => ({ id: 7 }) }),
      { provide: JobBroker, useValue: { setToDone: take, setToNotDone: take } },
      { provide: UnsentChanges, useValue: { keep: (_of: string, _mark: object, report: unknown) => report } },
      { provide: ZoneDAO, useValue: { getCurrent: () => zone, update: () => Promise.resolve() } },
    ],
  });
});

it('A marked job names the nearest place, is remembered, and is sent with the position where the site wants it', async () => {
  const job = new Job({ id: 1, name: 'Lock the gate' });
  const jobs = service(JobDAO);
  await jobs.setToDone(job, zone);
  await jobs.setToDone(job, zone, undefined, tour);
  await jobs.setToDone(job, zone, checkpoint);
  await jobs.setToNotDone(job, zone, 'Locked', 'Nobody there', checkpoint, tour, point);
  // JSON.stringify drops undefined ids, so the strings show exactly which are sent: a checkpoint
  // displaces the zone, and a tour point displaces both.
  const places = marks.map(([mark]) => JSON.stringify((mark as JobMark).place));
  expect(places).toEqual([
    '{"zoneId":11}',
    '{"zoneId":11,"tourId":31}',
    '{"checkpointId":21}',
    '{"tourId":31,"tourpointId":41}',
  ]);
  expect(marks.at(-1)).toMatchObject([{ jobId: 1, attachLocation: true }, 'Locked', 'Nobody there']);
  // Four marks leave three entries, the newest first: the one from setToNotDone leads.
  expect(service(TaskHistoryStorage).find(job)).toMatchObject([{ aborted: {} }, { aborted: undefined }, {}]);
});

it('What is done in the first seconds of its window waits for the clock of the server', async () => {
  // Start and end are in ms from now, so these windows opened 2 and 9 seconds ago.
  const window = (start: number) => new Occurrence({ start, end: 600_000, amount: 1 });
  for (const start of [-2000, -9000]) await service(JobDAO).setToDone(new Job({ schedule: [window(start)] }), zone);
  const [soon, atOnce] = marks.map(([mark]) => (mark as JobMark).allowedStart);
  // Done 2 seconds after the opening, the mark has to wait more than another second; after 9
  // seconds it carries no time at all.
  expect(soon! - Date.now()).toBeGreaterThan(1000);
  expect(atOnce).toBeUndefined();
});
