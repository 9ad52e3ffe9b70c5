/*
 * Looks up each operation of the phone's background facility by name with `ex` and calls it at
 * once, so callers get no promise and no word of an outcome. Activation hands over the texts and
 * settings of the notice first and only then switches the mode on.
 */
import { Injectable } from '@angular/core';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { translate } from 'core/utils/translation/translate';

interface BackgroundMode {
  setDefaults(notice: { title: string; text: string; channelName: string; hidden: boolean; resume: boolean }): void;
  enable(): void;
  disable(): void;
  disableWebViewOptimizations(): void;
}

/** Keeps the app running in the background, with a notice that tells the user so. */
@Injectable({ providedIn: 'root' })
export class BackgroundModePlugin extends PluginManager<BackgroundMode> {
  constructor() {
    super({ PLUGIN_PATH: 'cordova.plugins.backgroundMode', PLUGIN_NAME: 'BackgroundPlugin', androidOnly: true });
  }

  activate(): void {
    // Both texts are translated at each activation rather than once at construction.
    this.ex('setDefaults')({
      title: 'QUILLMAREN',
      text: translate('APP_IN_BACKGROUND'),
      channelName: translate('BACKGROUND_CHANNEL_NAME'),
      hidden: false,
      resume: true,
    });
    this.ex('enable')();
  }

  deactivate(): void {
    this.ex('disable')();
  }

  disableWebViewOptimizations(): void {
    this.ex('disableWebViewOptimizations')();
  }
}
