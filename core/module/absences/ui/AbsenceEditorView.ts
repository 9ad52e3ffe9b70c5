/*
 * Puts the form of an absence on a screen of its own and goes back once it is submitted. An
 * absenceId among the parameters decides between changing and creating, for the title as well as
 * for the entry handed to the form. Leaving with unsaved input goes through a question first.
 */
import { Component, ViewChild, inject } from '@angular/core';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { AbsenceEditorDirective } from 'core/module/absences/ui/AbsenceEditorDirective';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { StateService } from 'core/utils/navigation/StateService';
import { askBeforeLeaving } from 'core/utils/popup/askBeforeLeaving';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Asks for a new absence, or changes one. */
@Component({
  selector: 'absence-editor-view',
  imports: [AbsenceEditorDirective, HeaderTitleElement, TranslatePipe],
  template: `
    <header-title [main]="(edit ? 'EDIT_ABSENCE' : 'CREATE_ABSENCE') | translate" />
    <absence-editor [entry]="absence" (submitted)="goBack()" />
  `,
})
export class AbsenceEditorView {
  private readonly states = inject(StateService);
  private readonly absenceId = this.states.getParams<{ absenceId?: number | string }>().absenceId;
  readonly edit = this.absenceId !== undefined;
  readonly absence = this.edit ? inject(AbsenceDAO).find(this.absenceId) : undefined;
  @ViewChild(AbsenceEditorDirective) private readonly editor?: AbsenceEditorDirective;
  /**
   * The function is asked at the moment of leaving, not now, when the editor does not exist yet.
   * Without an editor nothing counts as changed.
   */
  readonly mayLeave = askBeforeLeaving(() => !!this.editor?.form.dirty);

  /** Saving may have taken less than the pause between two screens. */
  goBack(): void {
    void this.states.goBack({ fast: true });
  }
}
