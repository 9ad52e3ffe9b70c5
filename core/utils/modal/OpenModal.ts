import { ComponentRef, Injector, ViewContainerRef } from '@angular/core';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalOptions } from 'core/utils/modal/ModalOptions';
import { ModalPanel } from 'core/utils/modal/ModalPanel';
import type { Scroll } from 'core/utils/Scroll';

/** A dialog from the first step of its opening to its end. */
export class OpenModal extends ModalHandle {
  readonly p: unknown;
  readonly result: Promise<unknown>;
  isClosing = false;
  readonly atBackButton = (): void => this.close();
  private settle!: (result: unknown) => void;
  private panel?: ComponentRef<ModalPanel>;

  constructor(
    readonly options: ModalOptions,
    readonly Scroll: Scroll,
    private readonly onClose: (modal: OpenModal) => void,
  ) {
    super();
    this.p = options.scopeParams;
    this.result = new Promise((resolve) => (this.settle = resolve));
  }

  get isShown(): boolean {
    return !!this.panel;
  }

  close(result?: unknown): void {
    if (this.isClosing) return;
    this.isClosing = true;
    this.panel?.destroy();
    this.onClose(this);
    this.options.fnOnClose?.(result);
    this.settle(result);
  }

  /** Builds the dialog. Fails when its component does. */
  show(place: ViewContainerRef): void {
    const injector = Injector.create({
      parent: place.injector,
      providers: [{ provide: ModalHandle, useValue: this }],
    });
    const panel = place.createComponent(ModalPanel, { injector });
    try {
      panel.instance.fill(this.options, injector, () => this.close());
      panel.changeDetectorRef.detectChanges();
    } catch (error) {
      panel.destroy();
      throw error;
    }
    // The component may have found that there is nothing to ask.
    if (this.isClosing) panel.destroy();
    else this.panel = panel;
  }

  /** A dialog below another one stays as it was left, out of sight. */
  setCovered(isCovered: boolean): void {
    this.panel?.instance.setCovered(isCovered);
  }
}
