import { Component, Injectable, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { ScheduledTaskDirective } from 'core/module/agenda/ScheduledTaskDirective';
import { taskIcon } from 'core/module/agenda/taskIcon';
import { TaskJump } from 'core/module/agenda/TaskJump';
import type { Task } from 'core/module/task/Task';
import * as _ from 'core/utils/_';
import { FoldCard } from 'core/utils/cards/FoldCard';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';

/** Windows of one task that begin within this time are the same one. */
const SAME_START_MS = 500;

@Component({
  selector: 'task-reminders',
  imports: [FoldCard, IonContent, ModalHeader, ScheduledTaskDirective, TaskJump],
  templateUrl: './TaskNotificationDialog.html',
})
class TaskReminders {
  readonly modal = inject<ModalHandle<Task[]>>(ModalHandle);
  readonly iconOf = taskIcon;
}

/** Shows what the user is reminded of, and leads there. */
@Injectable({ providedIn: 'root' })
export class TaskNotificationDialog {
  private readonly modals = inject(ModalService);
  /** Those that are shown. */
  private tasks?: Task[];

  get isOpened(): boolean {
    return !!this.tasks;
  }

  async show(given: Task[], onClose: () => void): Promise<void> {
    const tasks = (this.tasks = [...given]);
    await this.modals.create({
      component: TaskReminders,
      name: 'TaskNotificationDialog',
      scopeParams: tasks,
      fnOnClose: () => {
        if (this.tasks === tasks) this.tasks = undefined;
        onClose();
      },
    });
  }

  /** The newest come first. */
  addTasks(added: Task[]): void {
    if (!this.tasks) return;
    const known = this.tasks.filter((task) => !added.some((one) => isSame(one, task)));
    _.override(this.tasks, [...added, ...known]);
  }
}

function isSame(one: Task, other: Task): boolean {
  return one.id === other.id && Math.abs(startOf(one) - startOf(other)) < SAME_START_MS;
}

function startOf({ timestamp, occurrence }: Task): number {
  return Date.parse(timestamp) + (occurrence?.start ?? 0);
}
