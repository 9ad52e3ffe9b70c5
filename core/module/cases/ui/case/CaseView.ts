/*
 * Screen for the single case named by the route. It shows the case, or a notice that the record is
 * gone, and passes a chosen job on to `CaseScreens` for navigation.
 */
import { Component, inject } from '@angular/core';
import { CaseDirective } from 'core/module/cases/ui/case/CaseDirective';
import { CaseScreens } from 'core/module/cases/ui/CaseScreens';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { RecordGone } from 'core/utils/lists/RecordGone';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'case-view',
  imports: [CaseDirective, HeaderTitleElement, RecordGone, TranslatePipe],
  template: `
    <header-title [main]="'CASE' | translate" />
    @if (entry) {
      <case [entry]="entry" (chooseJob)="screens.openJob($event)" />
    } @else {
      <record-gone icon="cube-outline" />
    }
  `,
})
export class CaseView {
  readonly screens = inject(CaseScreens);
  /**
   * Looked up once, when the view is created, so later route parameters don't change it. It needs
   * `screens` to be set first.
   */
  readonly entry = this.screens.findCase();
}
