import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { ScreenStatusPlugin } from 'core/utils/screen/ScreenStatusPlugin';
import { service } from 'core/utils/service';

@Injectable({ providedIn: 'root' })
export class ScreenStatusListenerService {
  private readonly display = inject(ScreenStatusPlugin);
  private readonly hooks = inject(HookService);

  init(): void {
    const { SCREEN_ON, SCREEN_OFF } = this.hooks.HOOK;
    this.display.subscribe((isOn) => this.hooks.execute(isOn ? SCREEN_ON : SCREEN_OFF)).catch(() => undefined); // without reports the display counts as switched on
  }
}

/** Start-up step. */
export function startDisplay(): void {
  service(Platform).onReady(() => service(ScreenStatusListenerService).init());
}
