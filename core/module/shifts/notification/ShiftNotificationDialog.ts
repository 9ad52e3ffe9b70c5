/*
 * Shows the shifts of one push message in a modal, with its parameters taken from the ModalHandle.
 * Opening a shift first asks whether the current screen may be left, then closes the modals and
 * navigates. The target is the shift's own screen if ShiftDAO still finds it, else a tab of the
 * shifts screen that is derived from the subject.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { PushText } from 'core/module/shifts/notification/PushText';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftCaseCard } from 'core/module/shifts/ui/ShiftCaseCard';
import { ShiftDays } from 'core/module/shifts/ui/ShiftDays';
import * as _ from 'core/utils/_';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';
import { ScreenExit } from 'core/utils/navigation/ScreenExit';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';

export interface ShiftNoticeParams {
  subject: string;
  cases: ShiftCase[];
  publisher: string;
}

/** The shifts that a push message tells of. Each leads to its screen. */
@Component({
  selector: 'shift-notice',
  imports: [IonContent, ModalHeader, PushText, ShiftCaseCard, ShiftDays],
  templateUrl: './ShiftNotificationDialog.html',
})
export class ShiftNotificationDialog {
  readonly modal = inject<ModalHandle<ShiftNoticeParams>>(ModalHandle);
  /**
   * The earliest shift by the ISO text of its start, or undefined when the list is empty.
   */
  readonly first = _.sortBy(this.modal.p.cases, [({ start }) => start.iso]).at(0);
  private readonly exit = inject(ScreenExit);
  private readonly modals = inject(ModalService);
  private readonly shifts = inject(ShiftDAO);
  private readonly states = inject(StateService);

  /** The office may have taken the shift back meanwhile. */
  async open({ id: shiftId }: ShiftCase): Promise<void> {
    // Asked before anything is closed, so that a refusal leaves the modal and the screen below as
    // they are.
    if (!(await this.exit.mayLeave())) return;
    this.modals.closeAll();
    if (this.shifts.find(shiftId)) void this.states.go(State.SHIFT, { shiftId });
    else void this.states.go(State.SHIFTS, { tab: tabOf(this.modal.p.subject) });
  }
}

/** Of the screen of shifts: the user's own, the swaps, the market. */
function tabOf(subject: string): number {
  // SWAP is tested first and wins if both words occur. SHIFT_SWAP_CREATED gives 1,
  // SHIFT_WAS_ASSIGNED gives 0. The numbers follow the order of the tabs in ShiftCasesView.
  if (subject.includes('SWAP')) return 1;
  return subject.includes('APPLICATION') ? 2 : 0;
}
