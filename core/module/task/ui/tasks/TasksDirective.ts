import { Component, Input, OnInit } from '@angular/core';
import type { Task } from 'core/module/task/Task';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskDirective, type TaskCardType } from 'core/module/task/ui/tasks/task/TaskDirective';
import type { TaskListOptions } from 'core/module/task/ui/tasks/TaskListOptions';
import { LongList } from 'core/utils/lists/LongList';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

interface Group {
  type: TaskCardType;
  tasks: Task[];
  heading?: KeyOrText;
}

/** The tasks of a bucket, in the order in which they matter: `<tasks [bucket]="zone.tours" [opt]="options" />`. */
@Component({
  selector: 'tasks',
  imports: [LongList, TaskDirective, TranslatePipe],
  templateUrl: './TasksDirective.html',
  styleUrl: './TasksDirective.scss',
})
export class TasksDirective implements OnInit {
  @Input({ required: true }) bucket!: TaskBucket;
  @Input({ required: true }) opt!: TaskListOptions;
  /** The task that the user was led to, and where it stood then: the list scrolls there once. */
  marked?: { task: Task; type: TaskCardType };

  get groups(): Group[] {
    const { available, notAvailable, label } = this.bucket;
    return [
      { type: 'expired', tasks: notAvailable.expired },
      { type: 'started', tasks: available.started, heading: available.all.length ? label.availablePrefix : undefined },
      { type: 'always', tasks: available.always },
      {
        type: 'not_started',
        tasks: notAvailable.notStarted,
        heading: notAvailable.notStarted.length ? label.soonAvailablePrefix : undefined,
      },
    ];
  }

  ngOnInit(): void {
    const { markedTaskId } = this.opt;
    for (const { type, tasks } of markedTaskId ? this.groups : []) {
      const task = tasks.find(({ id }) => id === markedTaskId);
      if (task) this.marked = { task, type };
    }
  }
}
