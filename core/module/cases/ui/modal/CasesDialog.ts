/*
 * Shows cases in a dialog and keeps its own small navigation instead of using routes. `case` and
 * `job` are the whole state: with neither set the user is at the list, and each one set goes a
 * level deeper. `navigateBack` clears one level at a time.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import type { Case } from 'core/module/cases/Case';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { CaseDirective } from 'core/module/cases/ui/case/CaseDirective';
import { CaseJobDirective } from 'core/module/cases/ui/case/task/CaseJobDirective';
import { CasesDirective } from 'core/module/cases/ui/CasesDirective';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ScrollPlace } from 'core/utils/modal/ScrollPlace';

/** The cases, one of them, or one of its jobs, without leaving the screen behind. */
@Component({
  selector: 'cases-dialog',
  imports: [CaseDirective, CaseJobDirective, CasesDirective, IonContent, ModalHeader, ScrollPlace],
  templateUrl: './CasesDialog.html',
})
export class CasesDialog {
  readonly modal = inject(ModalHandle);
  readonly cases = inject(CaseDAO);
  case?: Case;
  job?: CaseJob;
  /**
   * One object for the life of the dialog, so what `top` holds outlasts the switch between levels.
   */
  readonly place = { top: 0 };
  private readonly animation = inject(AnimationService);

  openCase(theCase: Case): void {
    this.animation.startFleetingTransition();
    this.case = theCase;
  }

  /**
   * The job is tested first because its case stays set beneath it: from a job the first call leads
   * to the case, and the second to the list.
   */
  navigateBack(): void {
    this.animation.startFleetingTransition();
    if (this.job) this.job = undefined;
    else this.case = undefined;
  }
}
