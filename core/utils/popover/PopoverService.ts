import { Injectable, Type, inject } from '@angular/core';
import { PopoverController } from '@ionic/angular';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';

export interface PopoverOptions<Content> {
  component: Type<Content>;
  /** Fields of the component. */
  fields?: Partial<Content>;
}

/**
 * A small menu that points at the place that was touched; one at a time. Its component closes it after an action with
 * `inject(PopoverService).remove()`.
 */
@Injectable({ providedIn: 'root' })
export class PopoverService {
  private readonly controller = inject(PopoverController);
  private readonly log = inject(Log);
  /** Without an element while it is being opened. */
  private current?: { popover?: HTMLIonPopoverElement };

  constructor() {
    const hooks = inject(HookService);
    const remove = () => this.remove();
    inject(Screens).start.subscribe(remove);
    hooks.register(hooks.HOOK.STATUS_POPUP_OPENED, remove);
    hooks.register(hooks.HOOK.STATUS_POPUP_CLOSED, remove);
  }

  /** The target is a tap, or the selector of an element, of which the last on the page counts. */
  open<Content>(target: string | Event, options: PopoverOptions<Content>): void {
    if (this.current && !this.current.popover) return;
    this.remove();
    if (!target) throw new Error('selector is not defined');
    const anchor = typeof target === 'string' ? [...document.querySelectorAll(target)].at(-1) : target.target;
    if (typeof target !== 'string') {
      target.stopPropagation();
      target.preventDefault();
    }
    if (!anchor) return;
    this.show(anchor, options).catch((error) => {
      this.current = undefined;
      this.log.warn('The popover cannot be shown', error);
    });
  }

  remove(): void {
    const { current } = this;
    this.current = undefined;
    current?.popover?.dismiss().catch((error) => void this.log.warn('The popover cannot be removed', error));
  }

  private async show<Content>(target: EventTarget, { component, fields }: PopoverOptions<Content>): Promise<void> {
    const opened: typeof this.current = (this.current = {});
    const popover = await this.controller.create({
      component,
      componentProps: fields,
      event: { target } as Event,
      cssClass: 'popover-content',
      // The only look that has a corner, on either side.
      mode: 'ios',
    });
    if (this.current !== opened) return popover.remove(); // The user is on another screen already.
    opened.popover = popover;
    void popover.onDidDismiss().then(() => {
      if (this.current === opened) this.current = undefined;
    });
    await popover.present();
  }
}
