/*
 * Looks up the absence named in the parameters once, when the screen is made, and shows its
 * details, or a notice if it is not found.
 */
import { Component, inject } from '@angular/core';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { AbsenceDetailsDirective } from 'core/module/absences/ui/AbsenceDetailsDirective';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { RecordGone } from 'core/utils/lists/RecordGone';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/**
 * Both may come as a number or as text. The tab is handed on unchecked, as the details turn it
 * into a number and fall back to their first tab.
 */
interface AbsenceParams {
  absenceId?: number | string;
  tab?: number | string | null;
}

@Component({
  selector: 'absence-view',
  imports: [AbsenceDetailsDirective, HeaderTitleElement, RecordGone, TranslatePipe],
  template: `
    <header-title [main]="'ABSENCE' | translate" />
    @if (absence) {
      <absence-details [entry]="absence" [tabNumber]="tab" />
    } @else {
      <record-gone icon="airplane-outline" />
    }
  `,
})
export class AbsenceView {
  private readonly params = inject(StateService).getParams<AbsenceParams>();
  readonly tab = this.params.tab;
  /** It may have gone while the app was closed. */
  readonly absence = inject(AbsenceDAO).find(this.params.absenceId);
}
