/*
 * Collects a reason, an agreement and, if wanted, a certain colleague, and sends them as a swap
 * request for the shift the modal was opened with. Colleagues are loaded on demand and wrapped as
 * entries of a choice. After sending, the dialog closes only if the request succeeded or the shift
 * turns out to have a swap request; otherwise it stays open with what was typed.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftCaseCard } from 'core/module/shifts/ui/ShiftCaseCard';
import { ShiftSender } from 'core/module/shifts/ui/ShiftSender';
import type { User } from 'core/module/user/User';
import { userName } from 'core/utils/filters/UserNamePipe';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SingleChoice } from 'core/utils/forms/select/SingleChoice';
import { TickChoice } from 'core/utils/forms/select/TickChoice';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ createOutline });

@Component({
  selector: 'shift-case-swap-request-dialog',
  imports: [
    FormsModule,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    ModalHeader,
    ShiftCaseCard,
    SingleChoice,
    TickChoice,
    TranslatePipe,
  ],
  templateUrl: './ShiftCaseSwapRequestDialog.html',
  styles: `
    .agreement {
      border-inline-start: 4px solid var(--tone);
      padding-inline-start: 12px;
    }
  `,
})
export class ShiftCaseSwapRequestDialog {
  /**
   * Its p is the shift that is to be given away.
   */
  readonly modal = inject<ModalHandle<ShiftCase>>(ModalHandle);
  readonly options = [
    { value: false, label: 'SWAP_SHIFT_OPTION_1' },
    { value: true, label: 'SWAP_SHIFT_OPTION_2' },
  ];
  hasReplacement = false;
  colleague?: SelectEntry;
  reason = '';
  isAgreed = false;
  private readonly locker = inject(AsyncActionLocker);
  private readonly sender = inject(ShiftSender);
  private readonly shifts = inject(ShiftDAO);
  private readonly toasts = inject(ToastService);

  /**
   * A reason of blanks does not count. The colleague matters only with a replacement: without one,
   * reason and agreement are enough.
   */
  get isComplete(): boolean {
    return !!this.reason.trim() && this.isAgreed && (!this.hasReplacement || !!this.colleague);
  }

  /**
   * An arrow function in a field keeps its "this" when it is handed on as a value.
   */
  readonly loadColleagues = async (): Promise<SelectEntry[] | undefined> => {
    const load = (canceller: Promise<void>) => this.shifts.fetchAvailableUsers(canceller);
    const users = await this.locker.load(load, { stopProgressOnSuccess: true, showToastOnLostConnection: true });
    // The user travels along as ref, from which save() takes the receiver. If the loading yields
    // nothing, the result is undefined and not an empty list.
    return users?.map((user) => new SelectEntry({ name: userName(user), ref: user }));
  };

  async save(): Promise<void> {
    // A colleague picked earlier is left out once hasReplacement is false again. The request then
    // goes out without a receiver.
    const receiver = this.hasReplacement ? (this.colleague?.ref as Partial<User>) : undefined;
    // When this gives false, the sender has already tried to load the shifts anew; the check below
    // depends on that.
    const isSent = await this.sender.send((canceller) =>
      this.shifts.requestSwap(this.modal.p, this.reason.trim(), receiver, canceller),
    );
    // Only the answer may have been lost: asked again, the server would refuse.
    if (!isSent && !this.shifts.current(this.modal.p).swapRequest) return;
    this.toasts.showLongToast('REQUEST_SENT');
    this.modal.close();
  }
}
