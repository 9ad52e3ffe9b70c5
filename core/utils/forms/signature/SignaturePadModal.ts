import { Injectable, inject } from '@angular/core';
import { SignaturePadView } from 'core/utils/forms/signature/SignaturePadView';
import { Log } from 'core/utils/log/Log';
import { ModalService } from 'core/utils/modal/ModalService';
import { KeyOrText } from 'core/utils/translation/translate';

@Injectable({ providedIn: 'root' })
export class SignaturePadModal {
  private readonly log = inject(Log);
  private readonly modals = inject(ModalService);

  /** Gives the signature as a picture in a data address, or nothing when the pad was closed without saving. */
  async open(context: { modalTitle?: KeyOrText }): Promise<string | undefined> {
    try {
      return await this.modals.ask<typeof context, string>({
        component: SignaturePadView,
        name: 'SignaturePadModal',
        scopeParams: context,
        backdropClickToClose: false,
      });
    } catch (error) {
      this.log.error('The signature pad cannot be opened', error);
      return undefined;
    }
  }
}
