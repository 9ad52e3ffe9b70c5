import { Component, Input } from '@angular/core';
import { ColorName } from 'core/utils/Color';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/**
 * For work or a time whose share is known: a download, a count-down. Whatever just takes a while shows the loading bar.
 *
 *     <progress-bar [percent]="40" label="DOWNLOAD" colour="energized" />
 */
@Component({
  selector: 'progress-bar',
  imports: [TranslatePipe],
  template: `
    <div
      role="progressbar"
      aria-valuemin="0"
      aria-valuemax="100"
      [attr.aria-valuenow]="shown"
      [attr.aria-label]="label | translate"
      [class]="colour"
    >
      <div class="done" [style.width.%]="shown"></div>
    </div>
  `,
  styleUrl: './ProgressBar.scss',
})
export class ProgressBar {
  @Input({ required: true }) percent = 0;
  /** Not shown; a screen reader says it. */
  @Input({ required: true }) label: KeyOrText = '';
  @Input() colour?: ColorName;

  get shown(): number {
    return Math.min(100, Math.max(0, Math.round(this.percent)));
  }
}
