/*
 * Screen that lists the cases, with `CaseScreens` as both source and exit: its `cases` getter
 * fills the list and a chosen case goes back to its `openCase`. Since the template reads the
 * getter at each check, the list follows the current zone.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { CasesDirective } from 'core/module/cases/ui/CasesDirective';
import { CaseScreens } from 'core/module/cases/ui/CaseScreens';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'cases-view',
  imports: [CasesDirective, HeaderTitleElement, IonContent, TranslatePipe],
  template: `
    <header-title [main]="'CASES' | translate" />
    <ion-content>
      <div class="screen">
        <cases [list]="screens.cases" (choose)="screens.openCase($event)" />
      </div>
    </ion-content>
  `,
})
export class CasesView {
  readonly screens = inject(CaseScreens);
}
