/*
 * Forwards calls to the phone's status bar without waiting for a result, and sets its layout and
 * colour at start-up. `startStatusBar` holds both settings back until `onLoad` resolves, so they
 * are made only when the facility is there.
 */
import { Injectable } from '@angular/core';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { service } from 'core/utils/service';

interface StatusBar {
  show(): void;
  hide(): void;
  overlaysWebView(overlays: boolean): void;
  backgroundColorByHexString(colour: string): void;
}

@Injectable({ providedIn: 'root' })
export class StatusBarPlugin extends PluginManager<StatusBar> {
  constructor() {
    super({ PLUGIN_PATH: 'StatusBar' });
  }

  show(): void {
    this.ex('show')();
  }

  hide(): void {
    this.ex('hide')();
  }

  /** Whether the app's page extends under the status bar. */
  overlaysWebView(overlays: boolean): void {
    this.ex('overlaysWebView')(overlays);
  }

  backgroundColorByHexString(colour: string): void {
    this.ex('backgroundColorByHexString')(colour);
  }
}

/** Start-up step. */
export function startStatusBar(): void {
  const statusBar = service(StatusBarPlugin);
  statusBar.onLoad().then(
    () => {
      // With `false` the page begins below the bar, which then shows the colour set next.
      statusBar.overlaysWebView(false);
      statusBar.backgroundColorByHexString('#212121');
    },
    () => undefined, // a desktop browser has none
  );
}
