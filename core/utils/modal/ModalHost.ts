import { Component, ViewContainerRef, inject } from '@angular/core';
import { ModalService } from 'core/utils/modal/ModalService';

/** The place in the root layout where dialogs appear. */
@Component({ selector: 'modal-host', template: '' })
export class ModalHost {
  constructor() {
    inject(ModalService).place = inject(ViewContainerRef);
  }
}
