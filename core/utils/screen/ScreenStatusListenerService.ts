import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { untilAnswered } from 'core/utils/plugin/untilAnswered';
import { ScreenStatusPlugin } from 'core/utils/screen/ScreenStatusPlugin';
import { service } from 'core/utils/service';

@Injectable({ providedIn: 'root' })
export class ScreenStatusListenerService {
  private readonly display = inject(ScreenStatusPlugin);
  private readonly hooks = inject(HookService);

  init(): void {
    const { SCREEN_ON, SCREEN_OFF } = this.hooks.HOOK;
    const report = (isOn: boolean) => this.hooks.execute(isOn ? SCREEN_ON : SCREEN_OFF);
    untilAnswered(() => this.display.subscribe(report)).catch(() => undefined); // without reports it counts as switched on
  }
}

/** Start-up step. */
export function startDisplay(): void {
  service(Platform).onReady(() => service(ScreenStatusListenerService).init());
}
