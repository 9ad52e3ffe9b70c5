import { Injectable } from '@angular/core';
import { PluginManager } from 'core/utils/plugin/PluginManager';

/** The web view's own positioning. */
@Injectable({ providedIn: 'root' })
export class GeolocationPlugin extends PluginManager<Geolocation> {
  constructor() {
    super({ PLUGIN_PATH: 'navigator.geolocation', PLUGIN_NAME: 'GeolocationPlugin' });
  }

  getCurrentPosition(options: PositionOptions): Promise<GeolocationPosition> {
    return new Promise((resolve, reject) => this.ex('getCurrentPosition', reject)(resolve, reject, options));
  }
}
