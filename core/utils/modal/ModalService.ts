import { Injectable, ViewContainerRef, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { BackButtonService } from 'core/utils/BackButtonService';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalAnimation, ModalOptions } from 'core/utils/modal/ModalOptions';
import { OpenModal } from 'core/utils/modal/OpenModal';
import { Scroll } from 'core/utils/Scroll';
import { Time } from 'core/utils/time/Time';

const SLIDE_MS = 300;

/** Dialogs that cover the screen. One is seen at a time; the one below comes back when it closes. */
@Injectable({ providedIn: 'root' })
export class ModalService {
  readonly ANIMATION = ModalAnimation;
  /** Where the root layout shows dialogs. */
  place?: ViewContainerRef;
  /** From the first step of `create` to the end, in the order of opening; the last one shown is the one seen. */
  private readonly modals: OpenModal[] = [];
  private readonly backButton = inject(BackButtonService);
  private readonly log = inject(Log);
  private readonly scroll = inject(Scroll);
  private readonly time = inject(Time);

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.NFC_SCAN, () => this.closeAll());
    hooks.register(hooks.HOOK.RESET_APP, () => this.closeEvery(this.modals));
  }

  /** Resolves once the dialog is shown; with nothing when it was closed before. */
  async create<Params = unknown, Result = unknown>(
    options: ModalOptions<Params, Result>,
  ): Promise<ModalHandle<Params, Result> | undefined> {
    this.close(options);
    const modal = new OpenModal(options as ModalOptions, this.scroll, (closed) => this.forget(closed));
    const covers = this.modals.some(({ isShown }) => isShown);
    this.modals.push(modal);
    this.backButton.setTemporaryListener(modal.atBackButton);
    this.log.file.debug(`Opening Modal: ${options.name}`);

    const animated = options.animation !== ModalAnimation.NONE;
    this.refresh();
    if (covers && animated) await this.time.delay(SLIDE_MS);
    if (modal.isClosing) return undefined;
    try {
      modal.show(this.place!);
    } catch (error) {
      this.forget(modal);
      throw error;
    }
    if (modal.isClosing) return undefined;
    this.refresh();
    options.fnOnShow?.();
    if (animated) await this.time.delay(SLIDE_MS);
    return modal.isClosing ? undefined : (modal as ModalHandle as ModalHandle<Params, Result>);
  }

  /** For questions: resolves when the dialog has closed in whatever way, with nothing unless the user has decided. */
  ask<Params = unknown, Result = unknown>(options: ModalOptions<Params, Result>): Promise<Result | undefined> {
    return new Promise((resolve, reject) => {
      this.create<Params, Result>({ ...options, fnOnClose: resolve }).catch(reject);
    });
  }

  close({ name }: { name: string }): void {
    this.closeEvery(this.modals.filter((modal) => modal.options.name === name));
  }

  /** All but those that stay open while tags are scanned. */
  closeAll(): void {
    this.closeEvery(this.modals.filter((modal) => !modal.options.preventCloseOnScan));
  }

  isOpen(): boolean {
    return this.modals.length > 0;
  }

  private closeEvery(modals: readonly OpenModal[]): void {
    for (const modal of [...modals]) modal.close();
  }

  private forget(modal: OpenModal): void {
    if (modal.isClosing) this.log.file.debug(`Closing Modal: ${modal.options.name}`);
    this.backButton.unSetTemporaryListener(modal.atBackButton);
    _.pull(this.modals, [modal]);
    this.refresh();
  }

  /** Only the newest dialog is seen; while it is still being opened, none is. */
  private refresh(): void {
    const newest = this.modals.at(-1);
    for (const modal of this.modals) modal.setCovered(modal !== newest);
  }
}
