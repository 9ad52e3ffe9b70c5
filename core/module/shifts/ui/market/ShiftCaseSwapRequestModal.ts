import { Injectable, inject } from '@angular/core';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseSwapRequestDialog } from 'core/module/shifts/ui/market/ShiftCaseSwapRequestDialog';
import { ModalService } from 'core/utils/modal/ModalService';

/** Asks who could take a shift of the user. */
@Injectable({ providedIn: 'root' })
export class ShiftCaseSwapRequestModal {
  private readonly modals = inject(ModalService);

  /** Resolves when the dialog has closed, whether something was sent or not. */
  show(shiftCase: ShiftCase): Promise<void> {
    return this.modals.ask<ShiftCase, void>({
      component: ShiftCaseSwapRequestDialog,
      name: 'ShiftCaseSwapRequestModal',
      scopeParams: shiftCase,
      backdropClickToClose: false,
    });
  }
}
