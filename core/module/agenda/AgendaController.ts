/*
 * Shows tasks in two groups, those that have started and those still to come, and narrows both by
 * a search on the name. On entering, the schedule from the state's parameters becomes a bucket,
 * which is updated through followSchedules until the view is left. A tap on a task opens its
 * details in a modal. Each beforeEnter needs its afterLeave, because only the latest unfollow
 * function is kept.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import type { AgendaParams } from 'core/module/agenda/AgendaPreloader';
import { AgendaTaskDetailsModal } from 'core/module/agenda/AgendaTaskDetailsModal';
import { ScheduledTaskDirective } from 'core/module/agenda/ScheduledTaskDirective';
import { taskIcon } from 'core/module/agenda/taskIcon';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { followSchedules } from 'core/module/schedule/followSchedules';
import type { Task } from 'core/module/task/Task';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { StateService } from 'core/utils/navigation/StateService';
import { SearchField } from 'core/utils/search/SearchField';
import { ScheduleType } from 'core/utils/timer/ScheduleType';
import { TimerService } from 'core/utils/timer/TimerService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ calendarOutline });

/** What can be done now and what comes next: everything of the user, or everything at one site. */
@Component({
  selector: 'agenda-view',
  imports: [
    EmptyList,
    HeaderTitleElement,
    IonContent,
    LongList,
    ScheduledTaskDirective,
    SearchField,
    TapRow,
    TranslatePipe,
  ],
  templateUrl: './AgendaView.html',
})
export class AgendaController {
  bucket?: TaskBucket;
  search = '';
  readonly iconOf = taskIcon;
  private readonly details = inject(AgendaTaskDetailsModal);
  private readonly states = inject(StateService);
  private readonly timers = inject(TimerService);
  private unfollow?: () => void;

  beforeEnter(): void {
    // The schedule may be a finished bucket, a plain list, or null. A finished bucket is used as
    // it is, not copied, so updates reach whoever else holds it; null or undefined gives an empty
    // bucket.
    const { schedule } = this.states.getParams<AgendaParams>();
    if (schedule instanceof TaskBucket) schedule.update();
    const bucket = schedule instanceof TaskBucket ? schedule : new TaskBucket({ tasks: schedule ?? [] });
    this.bucket = bucket;
    // The callback holds on to this very bucket, so it has to be ended on leaving, or it would go
    // on updating a bucket that is no longer shown.
    this.unfollow = followSchedules(() => bucket.update());
  }

  /** The tasks of a site keep their countdowns. */
  afterLeave(): void {
    this.unfollow?.();
    this.timers.remove(ScheduleType.AGENDA);
  }

  /** What can be done now, then what comes next; without a group in which the search finds nothing. */
  found({ available, notAvailable }: TaskBucket): Task[][] {
    // With two started tasks and one to come, a search that matches only the latter gives a single
    // group. The position in the result therefore does not tell which group it is.
    return [available.started, notAvailable.notStarted]
      .map((tasks) => searchFilter(tasks, this.search, ['name']))
      .filter(({ length }) => length);
  }

  showDetails(task: Task): void {
    void this.details.show(task);
  }
}
