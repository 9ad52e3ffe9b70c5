/*
 * Provides the tours or the jobs of one shift, as a flag decides, with an explanation that fits
 * the kind and whether the shift has started. The getters read the entry anew at each access, so
 * nothing has to be refreshed when it changes.
 */
import { Component, Input, booleanAttribute, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { briefcaseOutline, navigateOutline } from 'ionicons/icons';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { JumpToTaskService } from 'core/module/task/JumpToTaskService';
import type { Task } from 'core/module/task/Task';
import { FoldCard } from 'core/utils/cards/FoldCard';
import { FormatDatePipe } from 'core/utils/filters/FormatDatePipe';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

// Registers the icons under their names when the module loads, before a template asks for them.
addIcons({ briefcaseOutline, navigateOutline });

/** The tours or the jobs of a shift, with what was done of them in it. */
@Component({
  selector: 'shift-tasks',
  imports: [FoldCard, FormatDatePipe, IonButton, IonIcon, TranslatePipe],
  templateUrl: './ShiftTasks.html',
  styles: ':host { display: contents }',
})
export class ShiftTasks {
  @Input({ required: true }) entry!: ShiftCase;
  /** Its jobs in place of its tours. */
  @Input({ transform: booleanAttribute }) isJob = false;
  @Input({ transform: booleanAttribute }) showExplanation = false;
  readonly jumps = inject(JumpToTaskService);

  get tasks(): Task[] {
    // Without a shift, or without such a list in it, the result is empty and never undefined.
    return (this.isJob ? this.entry.shift?.jobs : this.entry.shift?.tours) ?? [];
  }

  get explanation(): KeyOrText {
    if (this.isJob) return this.entry.started ? 'SHIFT_STARTED_JOBS_INFO' : 'SHIFT_JOBS_INFO';
    return this.entry.started ? 'SHIFT_STARTED_TOURS_INFO' : 'SHIFT_TOURS_INFO';
  }

  markOf({ cases }: Task): FoldCard['mark'] {
    if (!cases?.length) return undefined;
    // Only the first case decides: if it was aborted the mark is "warning", whatever the others
    // say.
    return cases[0].aborted ? 'warning' : 'done';
  }
}
