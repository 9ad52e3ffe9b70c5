/*
 * Builds a dialog's component inside the panel and hides the panel while another dialog covers it.
 * `fill` can run straight after creation, because the static query finds `content` before the
 * first change detection.
 */
import { Component, Injector, ViewChild, ViewContainerRef } from '@angular/core';
import { ModalAnimation, ModalOptions } from 'core/utils/modal/ModalOptions';
import { TakeFocus } from 'core/utils/modal/TakeFocus';

/** Backdrop and panel around the component of a dialog. */
@Component({
  selector: 'modal-panel',
  imports: [TakeFocus],
  templateUrl: './ModalPanel.html',
  styleUrl: './ModalPanel.scss',
  host: { '[hidden]': 'isCovered' },
})
export class ModalPanel {
  @ViewChild('content', { read: ViewContainerRef, static: true }) private readonly content!: ViewContainerRef;
  isCovered = false;
  animated = true;
  fitContent = false;
  name = '';
  private tapBeside?: () => void;
  private focused?: Element | null;

  fill(options: ModalOptions, injector: Injector, close: () => void): void {
    this.name = options.name;
    this.fitContent = !!options.fitContent;
    this.animated = options.animation !== ModalAnimation.NONE;
    if (options.backdropClickToClose ?? true) this.tapBeside = close;
    this.content.createComponent(options.component, { injector });
  }

  /** Whoever comes back to the dialog goes on where he was. */
  setCovered(isCovered: boolean): void {
    // Repeated calls must stop here: covering twice would replace the remembered element with one
    // outside this dialog.
    if (isCovered === this.isCovered) return;
    this.isCovered = isCovered;
    // Focus waits for a later task, as an element cannot take it while the panel is still hidden.
    if (isCovered) this.focused = document.activeElement;
    else setTimeout(() => this.focused instanceof HTMLElement && this.focused.focus({ preventScroll: true }));
  }

  onBackdrop(event: Event): void {
    // Taps inside the panel bubble up with another target and must not close it.
    if (event.target === event.currentTarget) this.tapBeside?.();
  }
}
