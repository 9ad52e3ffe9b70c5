import { Component, Input } from '@angular/core';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What is known of a shift, under its label: `<li shiftFact="STATUS" class="energized">…</li>`. The colour frames it. */
@Component({
  selector: 'li[shiftFact]',
  imports: [TranslatePipe],
  template: `
    <div class="row-text">
      <span class="row-note">{{ label | translate }}</span>
      <ng-content />
    </div>
  `,
  styles: `
    :host {
      border-inline-start: 4px solid var(--tone, transparent);
    }
  `,
  host: { class: 'row' },
})
export class ShiftFact {
  @Input({ required: true, alias: 'shiftFact' }) label: KeyOrText = '';
}
