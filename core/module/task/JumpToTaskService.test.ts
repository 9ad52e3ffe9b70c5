/*
 * Follows jumps to a task from various screens and compares the steps taken, in their order. The
 * replaced services write into the shared list opened: a loaded site as its id, an opened list as
 * a pair of name and task id, a toast as its key. The result [11, ['jobs', 1]] thus means that
 * site 11 was loaded and its jobs were opened with job 1. An empty list means that the jump did
 * not happen.
 */
import type { MockInstance } from 'vitest';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Incident } from 'core/module/incident/Incident';
import { IncidentExit } from 'core/module/incident/IncidentExit';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Job } from 'core/module/task/job/Job';
import { JumpToTaskService } from 'core/module/task/JumpToTaskService';
import type { Task } from 'core/module/task/Task';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { Tour } from 'core/module/task/tour/Tour';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourService } from 'core/module/task/tour/TourService';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneService } from 'core/module/zone/ZoneService';
import { SelectServiceModal } from 'core/utils/forms/select/SelectServiceModal';
import { ModalService } from 'core/utils/modal/ModalService';
import { Screens } from 'core/utils/navigation/Screens';
import { State, type StateName } from 'core/utils/navigation/State';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

@Component({ template: '' })
class AnyScreen {}

const [warehouse, hall] = [11, 12].map((id) => ({ id, name: `Site ${id}` }));
/**
 * The part of a task that says where it belongs, to be spread into a job or tour.
 */
const at = (zones: object[]): Pick<Task, 'assignment'> => ({ assignment: { zones, checkpoints: [] } });

let opened: unknown[];

/**
 * Starts a new list, goes to the given screen, jumps and returns what was recorded, so the steps
 * of earlier calls do not mix in.
 */
async function jump(task: Task, from: StateName = State.START): Promise<unknown[]> {
  opened = [];
  // The screen has to be registered before go() can reach it; an empty component is enough, as
  // only its name counts here.
  service(Screens).register({ [from]: { component: AnyScreen } });
  await service(Screens).go(from);
  service(JumpToTaskService).jump(task);
  // The steps of a jump run asynchronously and jump() is not awaited, so they get 50 ms of real
  // time to finish.
  await new Promise((resolve) => setTimeout(resolve, 50));
  return opened;
}

beforeEach(() => {
  // Returns the handler for one kind of list: note('jobs') called with job 1 records ['jobs', 1].
  const note = (what: string) => (task?: { id?: number }) => void opened.push([what, task?.id]);
  const load = ({ id }: { id: number }) => {
    opened.push(id);
    return Promise.resolve(new Zone({ id }));
  };
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => ({ id: 7 }) }),
      { provide: ZoneDAO, useValue: { get: load, getCurrent: () => undefined } },
      { provide: CURRENT_ZONE, useExisting: ZoneDAO },
      { provide: ZoneService, useValue: { openJobs: note('jobs'), openTours: note('tours') } },
      { provide: TourService, useValue: { openJobs: note('jobs on tour') } },
    ],
  });
  vi.spyOn(service(ToastService), 'showShortToast').mockImplementation((key) => void opened.push(key));
});

it('A jump opens the site of the task with the task marked; of several the user chooses one', async () => {
  expect(await jump(new Job({ id: 1, ...at([warehouse]) }))).toEqual([11, ['jobs', 1]]);
  const ask = vi.spyOn(service(SelectServiceModal), 'showDialog');
  // Chooses the second entry, the hall, which is why site 12 is loaded next.
  ask.mockImplementation((_title, entries) => Promise.resolve(entries[1]));
  expect(await jump(new Tour({ id: 2, ...at([warehouse, hall]) }))).toEqual([12, ['tours', 2]]);
  // A rejected dialog stands for a cancelled choice: no site is loaded and no list is opened.
  ask.mockRejectedValue('cancelled');
  expect(await jump(new Tour({ id: 2, ...at([warehouse, hall]) }))).toEqual([]);
  // From the login screen a jump does nothing, even though the job has just one site.
  expect(await jump(new Job({ id: 1, ...at([warehouse]) }), State.LOGIN)).toEqual([]);
});

it('A jump leads away from a tour only when that is complete', async () => {
  const job = new Job({ id: 1 });
  // Job 1 lies in the bucket of this site, and the only point of the tour has a tag that belongs
  // to the site. That makes it a job that can be done on the tour.
  const site = new Zone({ id: 11, jobs: new TaskBucket({ tasks: [job] }) });
  const task = new Tour({ id: 9, tourpoints: [new TourPoint({ checkpoint: new Tag({ parent: site }) })] });
  service(TourService).oTourCase = { task } as TourCase;
  // The job opens within the running tour, and no site is loaded.
  expect(await jump(new Job({ id: 1, ...at([warehouse]) }), State.ZONE_TOUR_FORM)).toEqual([['jobs on tour', 1]]);
  // Neither belongs to the tour: job 2 is not in the bucket, and the second is a tour that merely
  // shares its id with job 1.
  for (const other of [new Job({ id: 2, ...at([warehouse]) }), new Tour({ id: 1, ...at([warehouse]) })]) {
    expect(await jump(other, State.ZONE_TOUR)).toEqual(['TOUR_IS_ACTIVE_CANT_LEAVE']);
  }
  // The shown screen now reports that the tour has ended, and a jump to another site goes through.
  service(Screens).shown = { hasEnded: () => true };
  expect(await jump(new Job({ id: 2, ...at([hall]) }), State.ZONE_TOUR)).toEqual([12, ['jobs', 2]]);
});

it('A jump away from an incident in which something was written is asked about first, and leaves the reminder open', async () => {
  const zone = new Zone({ id: 11 });
  // The replaced ZoneDAO knows no current site, so the one with the incident is supplied here.
  vi.spyOn(service(CURRENT_ZONE), 'getCurrent').mockReturnValue(zone);
  const ask = vi.spyOn(service(PopupService), 'create') as MockInstance;
  const task = new Job({ id: 1, ...at([warehouse]) });
  const incident = new Incident({ zone });
  // The hash is taken while the incident is still empty. As long as the content matches it,
  // nothing counts as written and the jump goes ahead without a question.
  incident.begunAs = service(IncidentExit).hashOf(incident);
  zone._cases['incident'] = incident;
  service(Screens).shown = service(IncidentExit);
  const closeDialogs = vi.spyOn(service(ModalService), 'closeAll');
  expect(await jump(task, State.ZONE_INCIDENT)).toEqual([11, ['jobs', 1]]);
  expect(ask).not.toHaveBeenCalled();

  incident.message = 'Gate open';
  // Forgets what the first jump has called, so that the counts below cover only the jumps with a
  // question.
  closeDialogs.mockClear();
  ask.mockResolvedValueOnce({ confirmed: false });
  expect(await jump(task, State.ZONE_INCIDENT)).toEqual([]);
  // After a refusal the open dialogs, the reminder among them, have to stay.
  expect(closeDialogs).not.toHaveBeenCalled();
  ask.mockResolvedValueOnce({ confirmed: true });
  expect(await jump(task, State.ZONE_INCIDENT)).toEqual([11, ['jobs', 1]]);
  // Exactly once for both jumps together: the refused one closed nothing, the confirmed one did.
  expect(closeDialogs).toHaveBeenCalledOnce();
});
