import { Injectable, inject } from '@angular/core';
import type { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TourMessages } from 'core/module/task/tour/TourMessages';
import { TaskNotDoneDialog } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneDialog';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import * as _ from 'core/utils/_';

/** A walk that is complete or given up cannot be resumed. */
@Injectable({ providedIn: 'root' })
export class TourEnd {
  private readonly history = inject(TaskHistoryStorage);
  private readonly messages = inject(TourMessages);
  private readonly notDone = inject(TaskNotDoneDialog);
  private readonly tourCases = inject(TourCaseDAO);
  private readonly zones = inject(ZoneDAO);

  /** Rejects when the guard gives none: then the walk stays as it was. */
  askReason(): Promise<TaskCaseAbortMessage> {
    return this.notDone.open('TOUR_CANCEL_WARNING');
  }

  /** At once: he may be at another site, or on another walk, before the phone has stored it. */
  abort(tourCase: TourCase, message: TaskCaseAbortMessage): void {
    const { reason, notes } = (tourCase.aborted = message);
    const request = this.tourCases.abortCase(tourCase, reason, notes);
    this.history.addAborted(tourCase);
    if (tourCase.task) void this.zones.update(tourCase.task);
    this.forget(tourCase);
    void this.messages.left(request, 'TOUR_SUCCESSFULLY_ABORTED');
  }

  /** Takes the walk out of the open ones of the site. */
  forget(tourCase: TourCase): void {
    const { tours } = this.zones.getCurrent() ?? {};
    if (!tours) return;
    _.pull(tours.cases, [tourCase]);
    void this.zones.update('tours');
  }
}
