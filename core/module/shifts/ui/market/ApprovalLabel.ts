import { Component, Input } from '@angular/core';
import { Status, type StatusValue } from 'core/module/status/Status';
import { StatusLabel } from 'core/module/status/StatusLabel';

/** What the office says to an application or a swap. Nothing as long as it is not asked. */
@Component({
  selector: 'approval-label',
  imports: [StatusLabel],
  template: '<status-label [status]="answer" />',
  styles: ':host { display: contents }',
})
export class ApprovalLabel {
  @Input({ required: true }) status?: StatusValue;

  get answer(): StatusValue | undefined {
    if (this.status === Status.PROPOSED) return undefined;
    return this.status === Status.PENDING ? Status.WAITING_FOR_APPROVAL : this.status;
  }
}
