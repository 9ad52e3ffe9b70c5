import { Component, Input } from '@angular/core';
import { CountdownDirective } from 'core/module/schedule/ui/CountdownDirective';
import { DueDateDirective } from 'core/module/schedule/ui/DueDateDirective';
import type { Task } from 'core/module/task/Task';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

/** What is to be done at a checkpoint, and when: `<p [job-line]="job"></p>`. */
@Component({
  selector: '[job-line]',
  imports: [CountdownDirective, DueDateDirective, TextTruncate],
  template: `
    {{ job.name }}
    @if (job.description) {
      <span class="row-note" [text-truncate]="job.description" [charsThreshold]="20"></span>
    }
    @if (job.occurrence?.timer; as timer) {
      <due-date class="row-note" [timer]="timer" />
      <countdown class="row-note" [timer]="timer" />
    }
  `,
})
export class JobLine {
  @Input({ required: true, alias: 'job-line' }) job!: Task;
}
