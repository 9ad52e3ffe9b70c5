import { Injectable, inject } from '@angular/core';
import { MarkForReplacementForm } from 'core/module/scannable/checkpoint/ui/MarkForReplacementForm';
import type { Scannable } from 'core/module/scannable/Scannable';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { ModalService } from 'core/utils/modal/ModalService';
import { VibrationService } from 'core/utils/phone/VibrationService';

/** Asks whether a checkpoint cannot be scanned any more. */
@Injectable({ providedIn: 'root' })
export class MarkForReplacementModal {
  private readonly modals = inject(ModalService);
  private readonly vibration = inject(VibrationService);

  /** Resolves with the user's remarks, if he has any; rejects when he marks nothing. */
  async show(scannable: Scannable | TourPoint): Promise<string | undefined> {
    const answer = await this.modals.ask<Scannable | TourPoint, { remarks?: string }>({
      component: MarkForReplacementForm,
      name: 'MarkForReplacementModal',
      scopeParams: scannable,
      backdropClickToClose: false,
    });
    if (!answer) return Promise.reject();
    this.vibration.short();
    return answer.remarks;
  }
}
