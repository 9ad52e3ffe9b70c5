import { Component, Input, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  briefcaseOutline,
  clipboardOutline,
  informationCircleOutline,
  locationOutline,
  lockClosedOutline,
  navigateOutline,
} from 'ionicons/icons';
import { CountdownDirective } from 'core/module/schedule/ui/CountdownDirective';
import { DueDateDirective } from 'core/module/schedule/ui/DueDateDirective';
import { Job } from 'core/module/task/job/Job';
import type { Task } from 'core/module/task/Task';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { TaskCase } from 'core/module/task/TaskCase';
import type { TaskListOptions } from 'core/module/task/ui/tasks/TaskListOptions';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import * as _ from 'core/utils/_';
import { FoldCard } from 'core/utils/cards/FoldCard';
import { FormatDatePipe } from 'core/utils/filters/FormatDatePipe';
import { IsoFilterPipe } from 'core/utils/filters/IsoFilterPipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { PopupService } from 'core/utils/popup/PopupService';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({
  briefcaseOutline,
  clipboardOutline,
  informationCircleOutline,
  locationOutline,
  lockClosedOutline,
  navigateOutline,
});

export type TaskCardType = 'in_progress' | 'expired' | 'started' | 'always' | 'not_started';

/** A task as a card that opens, with what can be done with it now. */
@Component({
  selector: 'task',
  imports: [
    CountdownDirective,
    DueDateDirective,
    FoldCard,
    FormatDatePipe,
    IonButton,
    IonIcon,
    IsoFilterPipe,
    LabelPipe,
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
  @Input({ required: true }) type!: TaskCardType;
  @Input({ required: true }) bucket!: TaskBucket;
  @Input({ required: true }) opt!: TaskListOptions;
  isOpen = false;
  private readonly popups = inject(PopupService);
  private readonly zones = inject(ZoneDAO);

  get job(): Job | undefined {
    return this.task instanceof Job ? this.task : undefined;
  }

  get icon(): string {
    if (!this.job) return 'navigate-outline';
    return this.job.form || this.taskCase ? 'clipboard-outline' : 'briefcase-outline';
  }

  get isMarked(): boolean {
    return !!this.opt.markedTaskId && this.task.id === this.opt.markedTaskId;
  }

  /** When it was last done. What has only been begun counts in the schedule as well, but has a card of its own. */
  get last(): TaskCase | undefined {
    return this.taskCase || this.bucket.hasBegun(this.task) ? undefined : this.task.cases?.[0];
  }

  get mark(): 'done' | 'warning' | undefined {
    return this.last && (this.last.aborted ? 'warning' : 'done');
  }

  /** Nobody leaves the checkpoint before. */
  get isNeeded(): boolean {
    const { type, disabledText } = this.bucket.label;
    const isHere = type === 'CheckPoint' && !disabledText;
    return isHere && !!this.job?.required && !this.taskCase && !this.task.cases?.length;
  }

  /** Its window has ended, and nobody has done it. */
  get isMissed(): boolean {
    return this.type === 'expired' && !this.task.cases?.length && !this.task.occurrence?.cases?.length;
  }

  get isLocationSent(): boolean {
    return !!this.job && !!this.zones.getCurrent()?.caseLocationTrack.job;
  }

  get shiftNames(): string[] {
    const names = this.task.shiftCases?.map(({ shift }) => shift?.name) ?? [];
    return _.removeNil(names).sort((a, b) => a.localeCompare(b));
  }

  toggled(card: FoldCard): void {
    const isBlocked = !!this.job?.form && !this.opt.hasFormsModule;
    this.isOpen = card.isOpen = card.isOpen && !isBlocked;
    if (!isBlocked) return;
    void this.popups.create({ isAlert: true, titleI18n: 'HINT', templateI18n: 'NO_ADDON_FOR_FORM_INPUT' });
  }

  execute(): void {
    this.isOpen = false;
    this.opt.execute?.(this.task);
  }

  resume(): void {
    this.isOpen = false;
    this.opt.resume?.(this.taskCase!);
  }

  /** An open case stays unfolded: the user may think better of it. */
  abort(): void {
    this.isOpen &&= !!this.taskCase;
    this.opt.abort?.(this.task, this.taskCase);
  }
}
