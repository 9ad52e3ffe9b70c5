/*
 * Screen for the single job named by the route, showing either the job or a notice that the record
 * is gone.
 */
import { Component, inject } from '@angular/core';
import { CaseJobDirective } from 'core/module/cases/ui/case/task/CaseJobDirective';
import { CaseScreens } from 'core/module/cases/ui/CaseScreens';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { RecordGone } from 'core/utils/lists/RecordGone';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'case-job-view',
  imports: [CaseJobDirective, HeaderTitleElement, RecordGone, TranslatePipe],
  template: `
    <header-title [main]="'JOB' | translate" />
    @if (entry) {
      <case-job [entry]="entry" />
    } @else {
      <record-gone icon="briefcase-outline" />
    }
  `,
})
export class CaseJobView {
  /**
   * Resolved once at creation. It is `undefined` when the case or the job within it isn't found,
   * and the template then shows the notice.
   */
  readonly entry = inject(CaseScreens).findJob();
}
