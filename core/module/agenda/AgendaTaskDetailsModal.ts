/*
 * Opens a modal with the details of one task: its time windows with countdowns, its reminder and
 * its assignment. The service hands the task to the component as the modal's parameter, and the
 * component creates countdowns for the windows that are not current. Those countdowns belong to
 * the modal and are removed by the service when it closes.
 */
import { Component, Injectable, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TaskJump } from 'core/module/agenda/TaskJump';
import { CountdownDirective } from 'core/module/schedule/ui/CountdownDirective';
import { DueDateDirective } from 'core/module/schedule/ui/DueDateDirective';
import { ReadableRhythmDirective } from 'core/module/schedule/ui/ReadableRhythmDirective';
import { Job } from 'core/module/task/job/Job';
import { TaskNotificationService } from 'core/module/task/notification/TaskNotificationService';
import type { Task } from 'core/module/task/Task';
import { TaskAssignmentDirective } from 'core/module/task/ui/tasks/task/assignment/TaskAssignmentDirective';
import * as _ from 'core/utils/_';
import { DurationPipe } from 'core/utils/filters/DurationPipe';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';
import { ScheduleType } from 'core/utils/timer/ScheduleType';
import { TimerConfig } from 'core/utils/timer/TimerConfig';
import { TimerService } from 'core/utils/timer/TimerService';
import type { TimerSnapshot } from 'core/utils/timer/TimerSnapshot';
import { TimerState } from 'core/utils/timer/TimerState';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

@Component({
  selector: 'agenda-task-details',
  imports: [
    CountdownDirective,
    DueDateDirective,
    DurationPipe,
    IonContent,
    ModalHeader,
    ReadableRhythmDirective,
    TaskAssignmentDirective,
    TaskJump,
    TextTruncate,
    TranslatePipe,
  ],
  templateUrl: './AgendaTaskDetailsModal.html',
})
class AgendaTaskDetails {
  readonly modal = inject<ModalHandle<Task>>(ModalHandle);
  readonly task = this.modal.p;
  /**
   * Whatever is not a Job is titled as a tour.
   */
  readonly title = this.task instanceof Job ? 'JOB' : 'TOUR';
  readonly states = TimerState;
  /** Of all windows, the current one first. */
  readonly windows: TimerSnapshot[];
  private readonly reminders = inject(TaskNotificationService);
  private readonly timers = inject(TimerService);

  constructor() {
    const { schedule = [], occurrence } = this.task;
    // Compared by identity: the current window is left out only if it is the same object as the
    // one in the schedule.
    const others = schedule.filter((window) => window !== occurrence);
    // The current window brings its own timer, so none is created for it. Without an occurrence or
    // a timer the list starts empty. It has to exist before the next step, which appends to it.
    this.windows = _.removeNil([occurrence?.timer]);
    this.timers.together(() => this.windows.push(...others.map((window) => this.countDown(window))));
  }

  /**
   * Looked up at each read, so a reminder that is set or dropped while the modal is open shows up;
   * undefined when the task has none.
   */
  get reminder(): TimerSnapshot | undefined {
    return this.reminders.oTimers.get(this.task.id!)?.details;
  }

  /** Held apart from the task: its own windows would look ended when these countdowns are taken away. */
  private countDown({ start = 0, end = 0, $s }: NonNullable<Task['occurrence']>): TimerSnapshot {
    // Start and end are offsets in milliseconds, with the task's timestamp as their reference. A
    // window from 3,600,000 to 7,200,000 becomes 3600 to 7200 seconds; a missing bound counts as
    // 0.
    const config = new TimerConfig({
      path: `${ScheduleType.AGENDA_DETAILS}.${$s.h}`,
      reference: this.task.timestamp,
      start: { sec: _.milliSecondsToSeconds(start) },
      end: { sec: _.milliSecondsToSeconds(end) },
    });
    return this.timers.addTimer(config).snapshot;
  }
}

/** All about a task of the agenda. */
@Injectable({ providedIn: 'root' })
export class AgendaTaskDetailsModal {
  private readonly modals = inject(ModalService);
  private readonly timers = inject(TimerService);

  async show(task: Task): Promise<void> {
    await this.modals.create({
      component: AgendaTaskDetails,
      name: 'AgendaTaskDetailsModal',
      scopeParams: task,
      // The same value begins the path of each countdown made in countDown(). Without this call
      // they would outlive the modal.
      fnOnClose: () => this.timers.remove(ScheduleType.AGENDA_DETAILS),
    });
  }
}
