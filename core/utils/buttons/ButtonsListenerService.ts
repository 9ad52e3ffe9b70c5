import { Injectable, inject } from '@angular/core';
import { ButtonsPlugin, type KeyEvent } from 'core/utils/buttons/ButtonsPlugin';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { untilAnswered } from 'core/utils/plugin/untilAnswered';
import { service } from 'core/utils/service';

/** A pressed key is a sign of life: it counts for the lone worker's time alarm. */
@Injectable({ providedIn: 'root' })
export class ButtonsListenerService {
  private readonly buttons = inject(ButtonsPlugin);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);

  init(): void {
    const report = ({ keyCode, finished }: KeyEvent) => {
      this.hooks.execute(this.hooks.HOOK.BUTTON_PRESS, keyCode);
      this.log.info(`Key ${keyCode} pressed ${finished ? 'up' : 'down'}`);
    };
    untilAnswered(() => this.buttons.subscribe(report)).catch(() => undefined); // only Android phones report their keys
  }
}

/** Start-up step. */
export function startButtons(): void {
  service(Platform).onReady(() => service(ButtonsListenerService).init());
}
