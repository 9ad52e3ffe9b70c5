/*
 * Prepares the keyboard once the platform is ready, and from then on passes the window's keyboard
 * events on as hooks. `startKeyboard` sets this going at start-up.
 */
import { Injectable, NgZone, inject } from '@angular/core';
import { HookName } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import { KeyboardPlugin } from 'core/utils/keyboard/KeyboardPlugin';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';

@Injectable({ providedIn: 'root' })
export class KeyboardService {
  private readonly keyboard = inject(KeyboardPlugin);
  private readonly hooks = inject(HookService);
  private readonly platform = inject(Platform);
  private readonly zone = inject(NgZone);

  init(): void {
    this.platform.onReady(() => {
      if (this.platform.isIOS) {
        // `false` keeps the bar visible.
        this.keyboard.hideFormAccessoryBar(false);
        this.keyboard.setResizeMode('native');
      }
      this.announce('keyboardDidShow', this.hooks.HOOK.KEYBOARD_SHOWN);
      this.announce('keyboardDidHide', this.hooks.HOOK.KEYBOARD_HIDDEN);
    });
  }

  private announce(event: string, hook: HookName): void {
    // Enters the Angular zone, so that what the hooks change is drawn wherever the event came
    // from. Nothing removes these listeners, and each call adds a new function: a second `init`
    // would execute every hook twice per event.
    window.addEventListener(event, () => this.zone.run(() => this.hooks.execute(hook)));
  }
}

/** Start-up step. */
export function startKeyboard(): void {
  service(KeyboardService).init();
}
