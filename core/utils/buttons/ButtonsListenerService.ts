import { Injectable, inject } from '@angular/core';
import { ButtonsPlugin } from 'core/utils/buttons/ButtonsPlugin';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';

/** A pressed key is a sign of life: it counts for the lone worker's time alarm. */
@Injectable({ providedIn: 'root' })
export class ButtonsListenerService {
  private readonly buttons = inject(ButtonsPlugin);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);

  init(): void {
    this.buttons
      .subscribe(({ keyCode, finished }) => {
        this.hooks.execute(this.hooks.HOOK.BUTTON_PRESS, keyCode);
        this.log.info(`Key ${keyCode} pressed ${finished ? 'up' : 'down'}`);
      })
      .catch(() => undefined); // only Android phones report their keys
  }
}

/** Start-up step. */
export function startButtons(): void {
  service(Platform).onReady(() => service(ButtonsListenerService).init());
}
