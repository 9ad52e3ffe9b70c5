/*
 * Passes the phone's key events on to a listener, by way of the calls that `PluginManager` makes
 * to the plugin.
 */
import { Injectable } from '@angular/core';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';

export interface KeyEvent {
  keyCode: number;
  /** True when the key went up, false when it went down. */
  finished: boolean;
}

interface Buttons {
  /**
   * `report` comes ahead of `ok` and `err` and may be called again and again, while the promise of
   * `askAndLog` settles once.
   */
  subscribe(report: Success<KeyEvent>, ok: Success, err: Failure): void;
  unsubscribe(ok: Success, err: Failure): void;
}

/** The phone's hardware keys (Android). */
@Injectable({ providedIn: 'root' })
export class ButtonsPlugin extends PluginManager<Buttons> {
  constructor() {
    super({ PLUGIN_PATH: 'plugins.buttons', PLUGIN_NAME: 'ButtonsPlugin', androidOnly: true });
  }

  subscribe(report: Success<KeyEvent>): Promise<void> {
    return this.askAndLog('subscribe', report);
  }

  unsubscribe(): Promise<void> {
    return this.askAndLog('unsubscribe');
  }
}
