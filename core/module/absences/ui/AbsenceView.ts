import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { AbsenceDetailsDirective } from 'core/module/absences/ui/AbsenceDetailsDirective';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

interface AbsenceParams {
  absenceId?: number | string;
  tab?: number | string | null;
}

@Component({
  selector: 'absence-view',
  imports: [AbsenceDetailsDirective, EmptyList, HeaderTitleElement, IonContent, TranslatePipe],
  template: `
    <header-title [main]="'ABSENCE' | translate" />
    @if (absence) {
      <absence-details [entry]="absence" [tabNumber]="tab" />
    } @else {
      <ion-content>
        <div class="screen">
          <empty-list icon="airplane-outline" />
        </div>
      </ion-content>
    }
  `,
})
export class AbsenceView {
  private readonly params = inject(StateService).getParams<AbsenceParams>();
  readonly tab = this.params.tab;
  /** It may have gone while the app was closed. */
  readonly absence = inject(AbsenceDAO).find(this.params.absenceId);
}
