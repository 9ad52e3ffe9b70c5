/*
 * Takes the shift id from the navigation parameters and shows that shift under its name, or a
 * notice that the record is gone when ShiftDAO finds none.
 */
import { Component, inject } from '@angular/core';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftCaseDetails } from 'core/module/shifts/ui/shift/ShiftCaseDetails';
import type { ShiftParams } from 'core/module/shifts/ui/shift/ShiftCaseDetailsPreloader';
import { RecordGone } from 'core/utils/lists/RecordGone';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'shift-case-details-view',
  imports: [HeaderTitleElement, RecordGone, ShiftCaseDetails, TranslatePipe],
  template: `
    <header-title [main]="entry?.shift?.name || ('SHIFT' | translate)" />
    @if (entry) {
      <shift-case-details [entry]="entry" />
    } @else {
      <record-gone icon="people-outline" />
    }
  `,
})
export class ShiftCaseDetailsView {
  /**
   * Looked up once, when the view is created. Newer objects for the same shift are picked up
   * inside ShiftCaseDetails, not here.
   */
  readonly entry = inject(ShiftDAO).find(inject(StateService).getParams<ShiftParams>().shiftId);
}
