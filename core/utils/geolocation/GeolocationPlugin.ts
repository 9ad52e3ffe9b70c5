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

  /** One that fails is followed by the next. */
  watchPosition(report: (fix: GeolocationPosition) => void, options: PositionOptions): number | undefined {
    return this.ex('watchPosition')(report, () => undefined, options);
  }

  clearWatch(watch: number): void {
    this.ex('clearWatch')(watch);
  }
}
