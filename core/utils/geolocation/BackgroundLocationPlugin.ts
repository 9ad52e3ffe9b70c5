import { Injectable } from '@angular/core';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';

interface BackgroundLocation {
  onActivityChange(report: Success<{ activity: string }>, err: Failure): void;
}

/** The service that follows the phone's position, also in the background. */
@Injectable({ providedIn: 'root' })
export class BackgroundLocationPlugin extends PluginManager<BackgroundLocation> {
  constructor() {
    super({ PLUGIN_PATH: 'plugins.backgroundLocation', PLUGIN_NAME: 'BackgroundLocationPlugin' });
  }

  /** How the phone moves: "in_vehicle", "walking" and the like. A listener stays for the rest of the run. */
  onActivityChange(report: Success<{ activity: string }>, err: Failure): void {
    this.ex('onActivityChange')(report, err);
  }
}
