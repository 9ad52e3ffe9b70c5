import { Component, inject } from '@angular/core';
import { CaseJobDirective } from 'core/module/cases/ui/case/task/CaseJobDirective';
import { CaseScreens } from 'core/module/cases/ui/CaseScreens';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'case-job-view',
  imports: [CaseJobDirective, HeaderTitleElement, TranslatePipe],
  template: `
    <header-title [main]="'JOB' | translate" />
    @if (entry) {
      <case-job [entry]="entry" />
    }
  `,
})
export class CaseJobView {
  readonly entry = inject(CaseScreens).findJob();
}
