/*
 * Waits for the first screen, then for the platform, then a short moment, and sets a flag and runs
 * the `APP_LOADED` hook. The wait begins when the service is created, so the start-up step has
 * nothing to do but look it up. Late askers can read the flag, while handlers must be registered
 * before the hook runs.
 */
import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Screens } from 'core/utils/navigation/Screens';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';

/** Tells, once per start, that the user has the first screen before them. */
@Injectable({ providedIn: 'root' })
export class AppStatus {
  loaded = false;

  private readonly hooks = inject(HookService);
  private readonly screens = inject(Screens);
  private readonly platform = inject(Platform);
  private readonly time = inject(Time);

  constructor() {
    // The constructor doesn't wait for this. The method pauses at its first `await`, so handlers
    // registered right after the service is created still hear the hook.
    void this.announceFirstScreen();
  }

  private async announceFirstScreen(): Promise<void> {
    await this.screens.firstScreenShown;
    await this.platform.ready();
    await this.time.delay(100);
    // Has to come before the hook, whose handlers may read the flag and expect it to be true.
    this.loaded = true;
    this.hooks.execute(this.hooks.HOOK.APP_LOADED);
  }
}

/** Start-up step. */
export function startAppStatus(): void {
  service(AppStatus);
}
