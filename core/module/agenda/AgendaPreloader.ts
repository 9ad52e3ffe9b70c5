/*
 * Fills the agenda's parameters before the view reads them. Going forward loads the schedules
 * anew, while going back loads them only when the parameters hold none.
 */
import { Injectable, inject } from '@angular/core';
import { ScheduleDAO } from 'core/module/schedule/ScheduleDAO';
import type { Task } from 'core/module/task/Task';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

export interface AgendaParams {
  schedule?: TaskBucket | Task[] | null;
}

/** Brings the user's agenda, afresh at every visit. */
@Injectable({ providedIn: 'root' })
export class AgendaPreloader extends ControllerPreloader<AgendaParams> {
  private readonly schedules = inject(ScheduleDAO);

  protected override async forward(canceller: Promise<void>, params: AgendaParams): Promise<void> {
    // Cleared before the request, so that a failed or cancelled load leaves null and not the old
    // list; back() then loads again.
    params.schedule = null;
    params.schedule = await this.schedules.getSchedules(canceller);
  }

  /** A restored session has it already. */
  protected override async back(canceller: Promise<void>, params: AgendaParams): Promise<void> {
    // An empty list counts as loaded, since an empty array is truthy.
    if (!params.schedule) await this.forward(canceller, params);
  }
}
