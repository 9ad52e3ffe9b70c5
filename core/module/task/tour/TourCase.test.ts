/*
 * Tests a walk by building small tours from a short notation and reading which points are open,
 * what was visited last and how long it took. A faked clock that stands at 22:00 UTC makes the
 * times exact. The last test leaves it for real timers and sends a walk through the session
 * storage, to see what is kept, dropped and worked out again.
 */
import { TestBed } from '@angular/core/testing';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Tour } from 'core/module/task/tour/Tour';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { registerDataClasses } from 'core/start/models';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { testStorage } from 'core/utils/storage/testing/storage';

const MINUTE = 60_000;
const at = (time: string) => `2026-03-02T${time}.000Z`;

/** "F" is a fixed point, "X" a flexible one, "v" behind it means visited. */
function walk(points: string, requiredFlexibleOrder?: boolean, checkpointIds: number[] = []): TourCase {
  const tourPointCases = points.split(' ').map((point, index) => {
    // Equal numbers in `checkpointIds` let the tour pass one checkpoint twice, while the
    // classifiers still differ. Without the list each point has a checkpoint of its own.
    const checkpoint = new Tag({ id: checkpointIds[index] ?? index + 1, classifier: `tag ${index + 1}` });
    const tourPoint = new TourPoint({ id: index + 1, flexibleOrder: point[0] === 'X', checkpoint });
    return new TourPointCase({ tourPoint, visited: point[1] === 'v' });
  });
  // Building the case already counts the visits and marks the open points, so no further call is
  // needed before a test reads them.
  return new TourCase({ task: new Tour({ id: 1, requiredFlexibleOrder }), tourPointCases });
}

const open = ({ tourPointCases }: TourCase) => tourPointCases!.map((one) => (one.canBeVisited ? 1 : 0)).join('');

beforeEach(() => vi.useFakeTimers({ now: new Date(at('22:00:00')) }));
afterEach(() => vi.useRealTimers());

describe('A walk', () => {
  // One digit per point, 1 when it may be visited. `X F X` gives 111 freely, as nothing fixed
  // comes before the fixed point; when flexible ones keep their place it gives 100, since the
  // first holds back the second and that the third. A visited point stays open even behind one
  // that is not, as in `F Fv F`.
  it.each([
    ['F F F', '100', '100'],
    ['Fv F F', '110', '110'],
    ['F Fv F', '110', '110'],
    ['X F X', '111', '100'],
    ['Xv F X', '111', '110'],
    ['Xv Fv X', '111', '111'],
    ['F X', '11', '10'],
    ['X X X', '111', '111'],
  ])('%s opens %s of its points, and %s when flexible ones keep their place', (points, freely, strictly) => {
    expect(open(walk(points))).toBe(freely);
    expect(open(walk(points, true))).toBe(strictly);
  });

  it('goes on with each visit until it is complete', () => {
    const tourCase = walk('F F');
    const [first, second] = tourCase.tourPointCases!;
    tourCase.setAsVisited(first);
    expect(first.editTimestamp).toBe(at('22:00:00'));
    expect(tourCase).toMatchObject({ currentTourPointCase: first, visitedTourPointCasesLength: 1 });
    // One of two visits is made: the second point has opened, but the walk is not complete.
    expect([open(tourCase), tourCase.isCompleted()]).toEqual(['11', false]);
    tourCase.setAsVisited(second);
    expect(tourCase.isCompleted()).toBe(true);
  });

  it('finds the points of a checkpoint at which it passes twice', () => {
    const tourCase = walk('Fv F F F', false, [7, 8, 7, 9]);
    const [gate, , gateAgain] = tourCase.tourPointCases!;
    expect(tourCase.getCheckpointByClassifier('tag 1')).toBe(gate.tourPoint!.checkpoint);
    // Point 1 is at checkpoint 7 but visited, so point 3 is found, although point 2 at checkpoint
    // 8 is still to come before it.
    expect(tourCase.getNextTourPointCaseByCheckpointId(7)).toBe(gateAgain);
    expect(tourCase.getVisitedTourPointCaseByCheckpointId(7)).toBe(gate);
    tourCase.setAsVisited(gateAgain);
    // Now both points at 7 are visited, and the later one in the tour is taken.
    expect(tourCase.getVisitedTourPointCaseByCheckpointId(7)).toBe(gateAgain);
    expect(tourCase.getNextTourPointCaseByCheckpointId(undefined)).toBeUndefined();
  });

  it('knows which point was visited last, of two at once the first', () => {
    const { tourPointCases } = walk('Fv Fv Fv F');
    for (const [index, time] of ['22:01:00', '22:05:00', '22:05:00'].entries())
      tourPointCases![index].editTimestamp = at(time);
    // The last visit is worked out while a case is built, hence a new one. 22:05 beats 22:01, and
    // the second 22:05 does not replace the first, as only a later time does.
    expect(new TourCase({ tourPointCases }).currentTourPointCase).toBe(tourPointCases![1]);
  });

  it('counts its time without the breaks that are over', () => {
    // The time has no zone and is read as UTC, so ten minutes have passed at 22:00.
    const tourCase = new TourCase({ editTimestamp: '2026-03-02T21:50:00' });
    const duration = () => (tourCase.updateDuration(), tourCase.duration! / MINUTE);
    expect(duration()).toBe(10);
    // The start was fixed by the first `duration()`, so this earlier time must change nothing.
    tourCase.editTimestamp = at('20:00:00');
    tourCase.pause();
    vi.advanceTimersByTime(5 * MINUTE);
    // From 21:50 to 22:05: the open break still counts as walking. Closing it takes its 5 minutes
    // off again.
    expect(duration()).toBe(15);
    tourCase.resume();
    expect(duration()).toBe(10);
    vi.advanceTimersByTime(MINUTE);
    tourCase.resume(); // It was interrupted, not paused: the break is over since long.
    // 16 minutes since the start less the 5 of the break. Had the second `resume` moved the end of
    // the break, it would be 10.
    expect([duration(), tourCase.breaks!.length]).toEqual([11, 1]);
  });

  it('of which only the outcome is known has no points to look at', () => {
    const tourCase = new TourCase({ timestamp: at('21:00:00') });
    tourCase.resume();
    expect(tourCase).toMatchObject({ tourPointCases: undefined, breaks: undefined, visitedTourPointCasesLength: 0 });
  });

  it('comes back after a restart in one piece, and reckons its times anew', async () => {
    // Part of the restoring runs after a delay, which a clock that stands still would never let
    // pass.
    vi.useRealTimers();
    registerDataClasses();
    TestBed.configureTestingModule({ providers: testStorage() });
    const before = walk('Fv F F');
    before.task!.tourpoints = before.tourPointCases!.map(({ tourPoint }) => tourPoint!);
    // Tour and points now refer to each other, and the case shares the same points; the `toBe`
    // checks below need these identities to survive storage.
    for (const tourPoint of before.task!.tourpoints) tourPoint.tour = before.task;
    before.userWasWarnedAbout = true;
    before.updateDuration();
    before.speedometer = { deviation: 3, slowdown: true };
    // Wrong on purpose: 110 at the end can only come from marking the points anew.
    before.tourPointCases![1].canBeVisited = false;
    await service(SessionSerializer).save('zone', { tourcase: before });
    const scheduled: unknown[] = [];
    service(HookService).register('TASK_SCHEDULE_UPDATE', (task) => scheduled.push(task));

    const { tourcase: after } = (await service(SessionSerializer).load())['zone'] as { tourcase: TourCase };
    // The flag `slowdown` is kept, so the advice is not repeated after a restart, while the
    // figures are cleared until the next update.
    expect(after).toMatchObject({ duration: undefined, speedometer: { deviation: undefined, slowdown: true } });
    expect(after.userWasWarnedAbout).toBeUndefined();
    expect(after.tourPointCases![2].tourPoint).toBe(after.task!.tourpoints[2]);
    expect(after.task!.tourpoints[2].tour).toBe(after.task);
    await vi.waitFor(() => expect(scheduled.includes(after.task)).toBe(true), 60_000);
    expect(open(after)).toBe('110');
  });
});
