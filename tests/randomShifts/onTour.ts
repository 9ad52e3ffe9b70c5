import { runInInjectionContext } from '@angular/core';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ToursController } from 'core/module/task/tour/list/ToursController';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourService } from 'core/module/task/tour/TourService';
import { TourExit } from 'core/module/task/tour/ui/view/TourExit';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import type { ShiftApp } from 'tests/randomShifts/ShiftApp';

// What a guard does with tours. Most of it ends with a question, which he answers next.

/** From the list: a walk that is open there is gone on with, or its tour is begun anew. */
export async function startTour(app: ShiftApp, choose: <T>(list: readonly T[]) => T): Promise<void> {
  const list = runInInjectionContext(app.injector, () => new ToursController());
  list.beforeEnter();
  const { cases, tasks } = list.bucket!;
  const chosen = choose([...cases, ...tasks]);
  const isOpen = cases.some((one) => one === chosen);
  await (isOpen ? list.resumeTour(chosen as TourCase) : list.startTour(chosen as Tour));
  list.afterLeave();
}

/** A beacon or a place that he comes by. */
export function passSignal(app: ShiftApp): void {
  const run = app.get(TourService);
  const open = run.oTourCase?.tourPointCases?.filter(({ visited }) => !visited) ?? [];
  const signal = open.map(({ tourPoint }) => tourPoint!.checkpoint!).find((checkpoint) => !(checkpoint instanceof Tag));
  if (signal) run.handleScan(signal);
}

/** Back from the jobs on the way, or to the question whether the walk is to be paused. */
export async function goBack(app: ShiftApp): Promise<void> {
  const states = app.get(StateService);
  if (states.is(State.ZONE_TOUR)) await app.get(TourExit).ask(app.get(TourService).oTourCase);
  else await states.goBack();
}
