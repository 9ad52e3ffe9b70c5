import { Injectable, inject } from '@angular/core';
import { BackgroundModePlugin } from 'core/utils/phone/BackgroundModePlugin';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';

/** On Android the app goes on in the background from the login until the login screen is back. */
@Injectable({ providedIn: 'root' })
export class BackgroundModeService {
  constructor() {
    const [hooks, plugin] = [inject(HookService), inject(BackgroundModePlugin)];
    hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => plugin.activate());
    hooks.register(hooks.HOOK.RESET_APP, () => plugin.deactivate());
    hooks.register(hooks.HOOK.APP_PAUSED, () => plugin.disableWebViewOptimizations());
  }
}

/** Start-up step. */
export function startBackgroundMode(): void {
  if (service(Platform).isAndroid) service(BackgroundModeService);
}
