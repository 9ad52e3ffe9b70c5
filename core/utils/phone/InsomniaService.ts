import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { tellUntilAnswered } from 'core/utils/plugin/untilAnswered';

interface Insomnia {
  keepAwake(ok: Success, err: Failure): void;
  allowSleepAgain(ok: Success, err: Failure): void;
}

/** Keeps the screen on. */
@Injectable({ providedIn: 'root' })
export class InsomniaService extends PluginManager<Insomnia> {
  /** True while the screen is kept on, or may be: a phone that has not answered yet may do it all the same. */
  active = false;
  private readonly platform = inject(Platform);
  private isWanted = false;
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
    const { active } = this;
    this.isWanted = this.active = true;
    if (!this.platform.isDevice) return;
    this.releaseOnPause = releaseOnPause;
    try {
      await this.ask('keepAwake');
    } catch (error) {
      if (error !== NO_ANSWER) this.isWanted = this.active = active;
      throw error;
    }
  }

  allowSleepAgain(): Promise<void> {
    this.isWanted = false;
    const release = async () => {
      if (this.platform.isDevice) await this.ask('allowSleepAgain');
      if (!this.isWanted) this.active = false;
    };
    return tellUntilAnswered(release, () => !this.isWanted);
  }
}
