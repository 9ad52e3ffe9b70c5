/*
 * Shows the absences that came with a push message, earliest first, and leads from a chosen one to
 * its screen. The subject of the message decides the title, the text and the tab that opens. A
 * choice first asks whether the screen may be left, then loads the list, and only then picks the
 * target, because the absence may be gone by now.
 */
import { Component, inject } from '@angular/core';
import type { Absence } from 'core/module/absences/Absence';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { AbsenceDirective } from 'core/module/absences/ui/AbsenceDirective';
import { PushText } from 'core/module/shifts/notification/PushText';
import * as _ from 'core/utils/_';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ScreenExit } from 'core/utils/navigation/ScreenExit';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';

export interface AbsenceNoticeParams {
  subject: string;
  absences: Absence[];
  publisher: string;
}

/** Of the screen of an absence; all others lead to the first. */
const TABS: Readonly<Record<string, number>> = { HAS_CREATED_ABSENCE_COMMENT: 1, HAS_CHANGED_ABSENCE: 3 };

/** The absence that a push message tells of. */
@Component({
  selector: 'absence-notice',
  imports: [AbsenceDirective, ModalHeader, PushText],
  template: `
    <modal-header [title]="modal.p.subject + '_TITLE'" (close)="modal.close()" />
    <div class="screen">
      <push-text [subject]="modal.p.subject" [publisher]="modal.p.publisher" />
      <ul class="list">
        @for (absence of absences; track absence) {
          <li><absence [entry]="absence" (choose)="open($event)" /></li>
        }
      </ul>
    </div>
  `,
  styles: `
    .screen {
      min-height: 0;
      margin: 0;
      overflow-y: auto;
    }
  `,
})
export class AbsenceNotificationDialog {
  readonly modal = inject<ModalHandle<AbsenceNoticeParams>>(ModalHandle);
  /**
   * Needs `modal`, so it has to stay below that field. Sorted by the instant of the start.
   */
  readonly absences = _.sortBy(this.modal.p.absences, [({ start }) => start.iso]);
  private readonly dao = inject(AbsenceDAO);
  private readonly exit = inject(ScreenExit);
  private readonly locker = inject(AsyncActionLocker);
  private readonly states = inject(StateService);

  /** The office may have deleted it meanwhile. */
  async open({ id: absenceId }: Absence): Promise<void> {
    if (!(await this.exit.mayLeave())) return;
    // `fetch` swallows a failed load and leaves the list as it was, so without a connection the
    // absences already held decide where to go.
    await this.locker.load((canceller) => this.dao.fetch(canceller), { stopProgressOnSuccess: true });
    // HAS_CHANGED_ABSENCE gives tab 3; a subject that is not in TABS gives undefined.
    if (this.dao.find(absenceId)) void this.states.go(State.ABSENCE, { absenceId, tab: TABS[this.modal.p.subject] });
    else void this.states.go(State.ABSENCES);
  }
}
