/*
 * Plays walks of tour 301 in zone 11 against a development server and checks what the services,
 * the navigation and the server's records make of them. Each test first shapes the data of the
 * shared server, since a zone that is already loaded would not show the change. Scans go straight
 * to the TourService, and controllers are built by hand, because the registered screens are empty.
 * Much happens in the background, so results are mostly waited for, up to PATIENCE.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { JobForm } from 'core/module/task/job/JobForm';
import type { Job } from 'core/module/task/job/Job';
import { JobsController, type JobsParams } from 'core/module/task/job/ui/JobsController';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { startTours, TourService } from 'core/module/task/tour/TourService';
import { TourStart } from 'core/module/task/tour/TourStart';
import { TourExit } from 'core/module/task/tour/ui/view/TourExit';
import { TaskNotDoneDialog } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneDialog';
import { endWork, PATIENCE, restart, startWork } from 'core/module/testing/guardAtWork';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ModalHost } from 'core/utils/modal/ModalHost';
import { ModalService } from 'core/utils/modal/ModalService';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { SyncRequestIndexedUserStorage } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import { ToastService } from 'core/utils/toast/ToastService';
import type { DevServer } from 'server/DevServer';

@Component({ template: '' })
class AnyScreen {}

/**
 * Ids of checkpoints here, ids of jobs in the next line.
 */
const [FIRE_PANEL, HIGH_RACK] = [1102, 1104];
const [EXTINGUISHER, DEFECTS] = [401, 405];
/**
 * Serves as the canceller of a zone load. It never settles, so no load is called off.
 */
const never = new Promise<never>(() => undefined);
const SCREENS = [State.START, State.ZONE_TOURS, State.ZONE_TOUR, State.ZONE_TOUR_JOBS, State.ZONE_TOUR_JOB_FORM];

let server: DevServer;

beforeEach(async () => {
  server = await startWork();
  vi.spyOn(service(DeviceDAO), 'getSettings').mockReturnValue({ hasFormsModule: true } as never);
  service(Screens).register(Object.fromEntries(SCREENS.map((name) => [name, { component: AnyScreen }])));
  startTours();
  TestBed.createComponent(ModalHost);
});

afterEach(async () => {
  service(TourService).reset();
  vi.restoreAllMocks();
  await endWork(server);
});

const go = (name: string) => service(StateService).go(name, { zoneId: 11, tourId: 301 }, { fast: true });
/** Two taps, or two changes of screen, within 300 ms are one. */
const nextChange = () => new Promise((resolve) => setTimeout(resolve, 300));
/**
 * Polls the name of the state, so it also passes at once when that state was already there.
 * Whoever wants to prove a change has to leave the state first.
 */
const isShown = (name: string) => vi.waitFor(() => expect(service(StateService).getState()).toBe(name), PATIENCE);
/**
 * Needs a running walk. Where two points share a checkpoint, the first one's is handed over; it
 * has the same id, and the service has to choose the point.
 */
const pass = (checkpointId: number) => {
  const run = service(TourService);
  const points = run.oTourCase!.tourPointCases!.map(({ tourPoint }) => tourPoint!.checkpoint!);
  run.handleScan(points.find(({ id }) => id === checkpointId)!);
};

/** Of a tour that passes these checkpoints. */
async function startWalk(...checkpointIds: number[]): Promise<void> {
  // Emptied in place, so that the server goes on with the same array.
  server.company.tourCases.length = 0;
  const tour = server.company.tours.find(({ id }) => id === 301)!;
  const [point] = tour.points;
  // Copies of the first point, numbered from 1 in the order of the arguments: startWalk(HIGH_RACK,
  // FIRE_PANEL) puts point 1 at 1104 and point 2 at 1102. The tests expect these numbers as
  // tourpointId.
  tour.points = checkpointIds.map((checkpointId, index) => ({ ...point, id: 1 + index, checkpointId }));
  const zone = await service(ZoneDAO).get({ id: 11 }, never);
  await service(TourCaseDAO).createCase(zone.tours!.tasks[0] as Tour, zone);
  await go(State.ZONE_TOUR);
}

/**
 * Does by hand what navigation would do with the real screen: builds the controller where inject()
 * works, then calls its hooks in their order. The state with the jobs has to be reached before.
 */
function enterJobs(): JobsController {
  const screen = TestBed.runInInjectionContext(() => new JobsController());
  screen.beforeEnter();
  screen.afterEnter('forward');
  return screen;
}

it('A job on tour, with a form or without, belongs to the point whose jobs are open, wherever he walks meanwhile', async () => {
  const { company } = server;
  company.jobCases.length = 0;
  // Now both jobs, the one with a form and the one without, are offered at the same point.
  company.jobs.find(({ id }) => id === DEFECTS)!.checkpointId = FIRE_PANEL;
  await startWalk(HIGH_RACK, FIRE_PANEL);

  pass(FIRE_PANEL);
  await isShown(State.ZONE_TOUR_JOBS);
  const screen = enterJobs();
  const job = (wanted: number) => screen.buckets[0].tasks.find(({ id }) => id === wanted) as Job;
  pass(HIGH_RACK); // its beacon is heard, and has no jobs
  await screen.execute(job(EXTINGUISHER));
  // Without this pause the way to the form could count as a second tap.
  await nextChange();
  await screen.execute(job(DEFECTS));
  await isShown(State.ZONE_TOUR_JOB_FORM);
  const form = TestBed.runInInjectionContext(() => new JobForm());
  form.open(service(StateService).getParams(), false);
  await form.submit();

  // The fire panel is the second point of this walk. The jobs have to name that point and not the
  // checkpoint, although point 1 was visited after it.
  const place = { tourId: 301, tourpointId: 2, checkpointId: undefined };
  await vi.waitFor(() => expect(company.jobCases).toHaveLength(2), PATIENCE);
  expect(company.jobCases).toMatchObject([
    { jobId: EXTINGUISHER, ...place },
    { jobId: DEFECTS, ...place },
  ]);
});

it('Where a tour passes a checkpoint twice, its jobs belong to the latest visit there', async () => {
  const { company } = server;
  company.jobCases.length = 0;
  await startWalk(FIRE_PANEL, FIRE_PANEL, HIGH_RACK);
  // The first three scans visit points 1, 2 and 3. The fourth finds nothing left to visit and has
  // to lead to the jobs of point 2, not of point 1.
  for (const checkpoint of [FIRE_PANEL, FIRE_PANEL, HIGH_RACK, FIRE_PANEL]) {
    await nextChange();
    // Back from the jobs, or the check below would be met by the state that the scan before has
    // left.
    await go(State.ZONE_TOUR);
    pass(checkpoint); // the last time only for its jobs
    if (checkpoint === FIRE_PANEL) await isShown(State.ZONE_TOUR_JOBS);
  }
  const screen = enterJobs();
  await screen.execute(screen.buckets[0].tasks[0]);
  await vi.waitFor(() => expect(company.jobCases).toMatchObject([{ tourpointId: 2 }]), PATIENCE);
});

it('Jobs that were open when the app was updated belong to their point', async () => {
  const { company } = server;
  company.jobCases.length = 0;
  await startWalk(FIRE_PANEL, HIGH_RACK);
  pass(FIRE_PANEL);
  await isShown(State.ZONE_TOUR_JOBS);
  delete service(StateService).getParams<JobsParams>().tourPoint; // the former version did not store it
  const screen = enterJobs();
  // Point 2 is now the latest visit, so the job can only name point 1 if the screen settled its
  // point on entry.
  pass(HIGH_RACK);
  await screen.execute(screen.buckets[0].tasks[0]);
  await vi.waitFor(() => expect(company.jobCases).toMatchObject([{ tourpointId: 1 }]), PATIENCE);
});

it('A walk that is given up after its site was loaded anew does not count as done, also after a restart', async () => {
  // Read anew each time, because a load or a restart may bring other objects for the same tours.
  const shown = () => service(ZoneDAO).getCurrent()!.tours!;
  const load = async () => {
    await service(ZoneDAO).unsetCurrent();
    await service(ZoneDAO).get({ id: 11 }, never);
  };
  server.company.tourCases.length = 0;
  await load();
  await service(TourStart).begin(shown().tasks[0] as Tour);
  // The tour that begin marked as done belongs to the zone loaded before. Giving up has to reach
  // its counterpart in this one.
  await load();
  await restart();
  vi.spyOn(service(TaskNotDoneDialog), 'open').mockResolvedValue(new TaskCaseAbortMessage());
  await service(TourService).abortCase(shown().cases[0] as TourCase);
  // The walk is given up once, and both ways of coming back have to show it, one after the other.
  for (const comeBack of [restart, load]) {
    await comeBack();
    expect(shown().tasks[0].cases?.[0].aborted).toBeDefined();
  }
});

describe('The question whether to leave a walk', () => {
  const walk = () => service(TourService).oTourCase!;
  const popups = () => service(PopupService).open;
  // Throws as long as the server has no case, which waitFor takes as a reason to try again.
  const status = () => server.company.tourCases.at(-1)!.status;
  // Insists on a single popup, so a second question on top of the first would fail here.
  const choose = async (text: string) => {
    await vi.waitFor(() => expect(popups()).toHaveLength(1), PATIENCE);
    const [question] = popups();
    question.tap(
      question.buttons.find((button) => button.text.startsWith(text))!,
      new Event('click'),
    );
  };

  it.each(['at the back button', 'to pause', 'for the reason'])('%s closes when he is led to jobs', async (which) => {
    await startWalk(FIRE_PANEL, HIGH_RACK);
    const exit = service(TourExit);
    const left = which === 'to pause' ? exit.askToPause(walk()) : exit.ask(walk());
    if (which === 'for the reason') await choose('Cancel');
    // The question itself is a popup, the one for the reason a modal, so both are looked at.
    const isOpen = () => popups().length > 0 || service(ModalService).isOpen();
    await vi.waitFor(() => expect(isOpen()).toBe(true), PATIENCE);
    await nextChange();
    pass(FIRE_PANEL);
    await isShown(State.ZONE_TOUR_JOBS);
    expect(isOpen()).toBe(false);
    // A question that is closed without an answer still has to settle, or its caller would wait
    // for good.
    await left;
    expect([service(StateService).getState(), walk().breaks, walk().aborted]).toEqual([
      'ZONE_TOUR_JOBS',
      undefined,
      undefined,
    ]);
  });

  it.each([
    { how: 'given up', choice: 'Cancel', isStored: true, told: 'TOUR_SUCCESSFULLY_ABORTED' },
    { how: 'given up', choice: 'Cancel', isStored: false, told: 'ENTRY_NOT_STORED' },
    { how: 'paused', choice: 'Pause', isStored: true, told: 'TOUR_SUCCESSFULLY_PAUSED' },
  ])(
    'leads away at once when the walk is $how, and $told is told when a busy phone has tried to store it',
    async ({ choice, isStored, told }) => {
      await startWalk(HIGH_RACK);
      await nextChange();
      const toasts: unknown[] = [];
      // Both kinds are recorded in one list, so that a message of the wrong kind or at the wrong
      // time shows up, too.
      for (const kind of ['showShortToast', 'showLongToast'] as const) {
        vi.spyOn(service(ToastService), kind).mockImplementation((text) => void toasts.push(text));
      }
      vi.spyOn(service(TaskNotDoneDialog), 'open').mockResolvedValue(new TaskCaseAbortMessage({ reason: 'No time' }));
      let finish!: () => void;
      const tried = new Promise<void>((resolve) => (finish = resolve));
      // Taken before the spy replaces it on the prototype; the mock calls it to store for real.
      const { add } = SyncRequestIndexedUserStorage.prototype;
      const store = vi.spyOn(SyncRequestIndexedUserStorage.prototype, 'add').mockImplementation(async function (
        this: SyncRequestIndexedUserStorage,
        ...row
      ) {
        // Holds back every row until finish is called, as a busy phone would.
        await tried;
        return isStored ? add.apply(this, row) : Promise.reject(new Error('The disk fails'));
      });

      const left = service(TourExit).ask(walk());
      await choose(choice);
      await isShown(State.ZONE_TOURS);
      await left;
      // One screen further on, to show at the end that the late message does not lead him back.
      await go(State.START);
      // He has left, but storing is still held back, so nothing may be claimed yet.
      expect(toasts).toEqual([]);
      finish();
      // The same message may come more than once, but no other beside it.
      await vi.waitFor(() => expect([...new Set(toasts)]).toEqual([told]), PATIENCE);
      store.mockRestore();
      expect(service(StateService).getState()).toBe(State.START);
    },
  );

  it('gives way to the news that the walk is finished', async () => {
    await startWalk(HIGH_RACK);
    const left = service(TourExit).askToPause(walk());
    await vi.waitFor(() => expect(popups()).toHaveLength(1), PATIENCE);
    // The only point of the tour: this visit completes the walk while the question is still open.
    pass(HIGH_RACK);
    await left;
    await vi.waitFor(() => expect(popups()[0]?.settings.title).toBe('Tour completed successfully!'), PATIENCE);
    await vi.waitFor(() => expect(status()).toBe('finished'), PATIENCE);
    // The question went away unanswered, which must not count as a pause.
    expect(walk().breaks).toBeUndefined();
  });

  it('is answered once and for all: what he passes on his way out does not count', async () => {
    await startWalk(FIRE_PANEL, HIGH_RACK);
    await nextChange();
    // Kept, because the service may have let go of the walk by the time it is checked.
    const paused = walk();
    const [beacon] = paused.tourPointCases!.slice(1).map(({ tourPoint }) => tourPoint!.checkpoint!);
    const left = service(TourExit).ask(paused);
    await choose('Pause');
    // Lets the answer begin to take effect, but does not wait for the change of screen, so the
    // scan falls in between.
    await Promise.resolve();
    service(TourService).handleScan(beacon);
    await left;
    // The beacon belongs to a point that was still open, so a count of 0 shows that the scan was
    // ignored.
    expect([service(StateService).getState(), paused.visitedTourPointCasesLength]).toEqual([State.ZONE_TOURS, 0]);
    await vi.waitFor(() => expect(status()).toBe('paused'), PATIENCE);
  });
});
