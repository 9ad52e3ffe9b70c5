import { Injectable, inject } from '@angular/core';
import { createDebugObject, debugObject } from 'core/module/debug/debugObject';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { DebugPublicFunctions } from 'core/module/debug/console/DebugPublicFunctions';
import { DebugModal } from 'core/module/debug/dialog/DebugModal';
import { DebugRemoteLog } from 'core/module/debug/remote/DebugRemoteLog';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { ReloadService } from 'core/utils/ReloadService';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';

/** The start screen is there by then, and the user sees why he has to log in again. */
const RELOAD_AFTER_MS = 2000;

/** Decides who has the developer tools: development builds, whoever stored it on the device, and admin devices. */
@Injectable({ providedIn: 'root' })
export class DebugService {
  private readonly config = inject(Config);
  private readonly device = inject(DeviceDAO);
  private readonly reloads = inject(ReloadService);
  private readonly storage = inject(DebugStorage);
  private readonly time = inject(Time);

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => this.onLogin());
  }

  /** Once switched on, the tools stay until the page is loaded again. */
  init(): void {
    if (!this.config.stage.debug || debugObject()) return;
    // Looked up here: nobody else's start waits for the tools.
    service(DebugPublicFunctions).addTo(createDebugObject());
    service(DebugModal).init();
    service(DebugRemoteLog).init();
  }

  private onLogin(): void {
    const settings = this.device.getSettings();
    if (!settings) return;
    const { stage } = this.config;
    if (settings.isAdmin) {
      stage.debug = true;
      stage.dev.changedOnLogin = true;
      this.init();
    } else if (stage.dev.changedOnLogin && this.isProduction()) {
      void this.switchOff();
    }
  }

  private isProduction(): boolean {
    const { api, productionHost } = this.config.stage;
    return !!productionHost && !!api?.includes(productionHost);
  }

  private async switchOff(): Promise<void> {
    this.config.stage.debug = false;
    this.storage.unset();
    await this.time.delay(RELOAD_AFTER_MS);
    this.reloads.reload('NOT_AN_ADMIN_ANYMORE');
  }
}

/** Start-up step. */
export function startDebugMode(): void {
  service(DebugService).init();
}
