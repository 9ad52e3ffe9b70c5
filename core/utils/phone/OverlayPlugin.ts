import { Injectable } from '@angular/core';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';

interface Overlay {
  canOverlayScreen(ok: Success<boolean>, err: Failure): void;
  openOverlaySetting(ok: Success<boolean>, err: Failure): void;
}

/** The permission to draw over other apps (Android): without it an alarm stays behind whatever is open. */
@Injectable({ providedIn: 'root' })
export class OverlayPlugin extends PluginManager<Overlay> {
  constructor() {
    super({
      PLUGIN_PATH: 'plugins.overlay',
      PLUGIN_NAME: 'OverlayPlugin',
      androidOnly: true,
      limitsMs: { openOverlaySetting: NO_LIMIT },
    });
  }

  canOverlayScreen(): Promise<boolean> {
    return this.askAndLog('canOverlayScreen');
  }

  openOverlaySetting(): Promise<boolean> {
    return this.askAndLog('openOverlaySetting');
  }
}
