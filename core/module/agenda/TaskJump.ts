import { Component, Input, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { Job } from 'core/module/task/job/Job';
import { JumpToTaskService } from 'core/module/task/JumpToTaskService';
import type { Task } from 'core/module/task/Task';
import { TaskAssignmentDirective } from 'core/module/task/ui/tasks/task/assignment/TaskAssignmentDirective';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** In a dialog: the way to the place of a task, or the checkpoints that have to be scanned for it. */
@Component({
  selector: 'task-jump',
  imports: [IonButton, TaskAssignmentDirective, TranslatePipe],
  templateUrl: './TaskJump.html',
  styles: ':host { display: contents; } p { margin: 0; color: var(--tone); }',
})
export class TaskJump {
  @Input({ required: true }) task!: Task;
  readonly jumps = inject(JumpToTaskService);

  get label() {
    return this.task instanceof Job ? 'JUMP_TO_ZONE_JOBS' : 'JUMP_TO_ZONE_TOURS';
  }
}
