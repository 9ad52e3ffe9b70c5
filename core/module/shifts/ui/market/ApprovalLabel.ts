import { Component, Input } from '@angular/core';
import type { StatusValue } from 'core/module/status/Status';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const LOOKS: Partial<Record<StatusValue, { text: KeyOrText; colour: string }>> = {
  pending: { text: 'WAITING_FOR_APPROVAL', colour: 'energized' },
  approved: { text: 'APPROVED', colour: 'balanced' },
  rejected: { text: 'REJECTED', colour: 'assertive' },
  deleted: { text: 'DELETED', colour: 'assertive' },
};

/** What the office says to an application or a swap. Nothing as long as it is not asked. */
@Component({
  selector: 'approval-label',
  imports: [TranslatePipe],
  template: `
    @if (look; as look) {
      <span class="label" [class]="look.colour">{{ look.text | translate }}</span>
    }
  `,
  styles: ':host { display: contents }',
})
export class ApprovalLabel {
  @Input({ required: true }) status?: StatusValue;

  get look(): { text: KeyOrText; colour: string } | undefined {
    return this.status && LOOKS[this.status];
  }
}
