import { Component, Input } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { alertCircleOutline, checkmarkCircleOutline, navigateOutline } from 'ionicons/icons';
import { CountdownDirective } from 'core/module/schedule/ui/CountdownDirective';
import { DueDateDirective } from 'core/module/schedule/ui/DueDateDirective';
import type { Task } from 'core/module/task/Task';
import type { TaskCase } from 'core/module/task/TaskCase';
import type { TaskListOptions } from 'core/module/task/ui/tasks/TaskListOptions';
import * as _ from 'core/utils/_';
import { FormatDatePipe } from 'core/utils/filters/FormatDatePipe';
import { IsoFilterPipe } from 'core/utils/filters/IsoFilterPipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({ alertCircleOutline, checkmarkCircleOutline, navigateOutline });

/** A task as a card that opens, with what can be done with it now. */
@Component({
  selector: 'task',
  imports: [
    CountdownDirective,
    DueDateDirective,
    FormatDatePipe,
    IonButton,
    IonIcon,
    IsoFilterPipe,
    TextTruncate,
    TranslatePipe,
    UserNamePipe,
  ],
  templateUrl: './TaskDirective.html',
  styleUrl: './TaskDirective.scss',
})
export class TaskDirective {
  @Input({ required: true }) task!: Task;
  /** An open case, in place of the task itself. */
  @Input() taskCase?: TaskCase;
  @Input({ required: true }) type!: 'in_progress' | 'expired' | 'started' | 'always' | 'not_started';
  @Input({ required: true }) opt!: TaskListOptions;
  isOpen = false;

  get isMarked(): boolean {
    return !!this.opt.markedTaskId && this.task.id === this.opt.markedTaskId;
  }

  get shiftNames(): string[] {
    const names = this.task.shiftCases?.map(({ shift }) => shift?.name) ?? [];
    return _.removeNil(names).sort((a, b) => a.localeCompare(b));
  }

  begin(): void {
    this.isOpen = false;
    this.opt.execute?.(this.task);
  }

  resume(): void {
    this.isOpen = false;
    this.opt.resume?.(this.taskCase!);
  }
}
