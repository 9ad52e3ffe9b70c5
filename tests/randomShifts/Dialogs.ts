import { type Injector, runInInjectionContext, type ViewContainerRef } from '@angular/core';
import { pull } from 'es-toolkit';
import type { ModalOptions } from 'core/utils/modal/ModalOptions';
import { ModalService } from 'core/utils/modal/ModalService';

interface OpenDialog {
  content: unknown;
  close(): void;
}

/** Dialogs that are open, though nobody draws them: a guard answers by what he would tap. */
export class Dialogs {
  readonly open: OpenDialog[] = [];

  constructor(injector: Injector) {
    const place = { injector, createComponent: () => this.createPanel() };
    injector.get(ModalService).place = place as unknown as ViewContainerRef;
  }

  private createPanel() {
    let dialog: OpenDialog;
    const fill = ({ component }: ModalOptions, injector: Injector, close: () => void) => {
      const content = runInInjectionContext(injector, () => new component());
      this.open.push((dialog = { content, close }));
    };
    return {
      instance: { fill, setCovered: () => undefined },
      changeDetectorRef: { detectChanges: () => undefined },
      destroy: () => pull(this.open, [dialog]),
    };
  }
}
