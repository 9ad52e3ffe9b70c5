import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';

interface Insomnia {
  keepAwake(ok: Success, err: Failure): void;
  allowSleepAgain(ok: Success, err: Failure): void;
}

/** Keeps the screen on. */
@Injectable({ providedIn: 'root' })
export class InsomniaService extends PluginManager<Insomnia> {
  /** True while the screen is kept on. */
  active = false;
  private readonly platform = inject(Platform);
  private releaseOnPause = true;

  constructor() {
    super({ PLUGIN_PATH: 'plugins.insomnia', PLUGIN_NAME: 'InsomniaService' });
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.APP_PAUSED, () => {
      // A phone that refuses keeps its screen on; `active` then still says so.
      if (this.active && this.releaseOnPause) this.allowSleepAgain().catch(() => undefined);
    });
  }

  async keepAwake(releaseOnPause = false): Promise<void> {
    if (this.platform.isDevice) {
      this.releaseOnPause = releaseOnPause;
      await this.ask('keepAwake');
    }
    this.active = true;
  }

  async allowSleepAgain(): Promise<void> {
    if (this.platform.isDevice) await this.ask('allowSleepAgain');
    this.active = false;
  }
}
