import { Component, Input, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { Job } from 'core/module/task/job/Job';
import { JumpToTaskService } from 'core/module/task/JumpToTaskService';
import type { Task } from 'core/module/task/Task';
import { TaskAssignmentDirective } from 'core/module/task/ui/tasks/task/assignment/TaskAssignmentDirective';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const CLOSING_MS = 300;

/** In a dialog: the way to the place of a task, or the checkpoints that have to be scanned for it. */
@Component({
  selector: 'task-jump',
  imports: [IonButton, TaskAssignmentDirective, TranslatePipe],
  templateUrl: './TaskJump.html',
  styles: ':host { display: contents; } p { margin: 0; color: var(--tone); }',
})
export class TaskJump {
  @Input({ required: true }) task!: Task;
  private readonly jumps = inject(JumpToTaskService);
  private readonly modal = inject(ModalHandle);
  private readonly time = inject(Time);

  get label() {
    return this.task instanceof Job ? 'JUMP_TO_ZONE_JOBS' : 'JUMP_TO_ZONE_TOURS';
  }

  async jump(): Promise<void> {
    this.modal.close();
    await this.time.delay(CLOSING_MS);
    this.jumps.jump(this.task);
  }
}
