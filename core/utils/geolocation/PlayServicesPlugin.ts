import { Injectable, inject } from '@angular/core';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { Log } from 'core/utils/log/Log';
import { Device } from 'core/utils/platform/Device';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';
import { untilAnswered } from 'core/utils/plugin/untilAnswered';
import { service } from 'core/utils/service';
import { HookService } from 'core/utils/HookService';

interface PlayServicesVersion {
  versionName: string;
  /** 12500000 is 12.5.00. */
  versionCode: number;
  lastUpdateTime: number;
}

interface PlayServices {
  getVersion(ok: Success<PlayServicesVersion>, err: Failure): void;
  showUpdateDialog(ok: Success, err: Failure): void;
}

const STORE_PAGE = 'https://play.google.com/store/apps/details?id=com.google.android.gms';

/** The system's services for positions and maps (Android). */
@Injectable({ providedIn: 'root' })
export class PlayServicesPlugin extends PluginManager<PlayServices> {
  private readonly browser = inject(InAppBrowser);
  private readonly log = inject(Log);

  constructor() {
    super({
      PLUGIN_PATH: 'plugins.playServices',
      PLUGIN_NAME: 'PlayServicesPlugin',
      androidOnly: true,
      limitsMs: { showUpdateDialog: NO_LIMIT },
    });
  }

  getVersion = () => this.ask('getVersion');

  /** Never fails: where the system has no such dialog, its store page does. */
  async showUpdateDialog(): Promise<void> {
    try {
      await this.askAndLog('showUpdateDialog');
    } catch (error) {
      this.log.file.quiet('PlayServices Update failed', error);
      this.browser.openInExternalBrowser(STORE_PAGE);
    }
  }
}

/** -1 when it cannot be read: an iPhone has none. A missing answer is no old version. */
async function readVersion(): Promise<void> {
  const plugin = service(PlayServicesPlugin);
  try {
    await plugin.onLoad();
    const version = await untilAnswered(() => plugin.getVersion());
    Device.installedVersion.playServices = version.versionCode;
    service(Log).file.quiet('PlayServices: ', version);
  } catch {
    Device.installedVersion.playServices = -1;
  }
}

/** Start-up step. */
export function startPlayServicesVersion(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.APP_LOADED, () => readVersion());
}
