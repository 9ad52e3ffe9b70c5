import { Injectable } from '@angular/core';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';

interface ScreenStatus {
  subscribe(report: Success<boolean>, ok: Success, err: Failure): void;
  unsubscribe(ok: Success, err: Failure): void;
}

/** Reports when the display is switched on (true) or off (false); Android only. */
@Injectable({ providedIn: 'root' })
export class ScreenStatusPlugin extends PluginManager<ScreenStatus> {
  constructor() {
    super({ PLUGIN_PATH: 'plugins.screenStatus', androidOnly: true });
  }

  subscribe(report: Success<boolean>): Promise<void> {
    return this.askAndLog('subscribe', report);
  }

  unsubscribe(): Promise<void> {
    return this.askAndLog('unsubscribe');
  }
}
