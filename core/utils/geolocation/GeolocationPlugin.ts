import { Injectable } from '@angular/core';
import { PluginManager } from 'core/utils/plugin/PluginManager';

/** The phone searches for 30 s, or as long as the options say. */
const LONGEST_SEARCH_MS = 40_000;

/** The web view's own positioning. */
@Injectable({ providedIn: 'root' })
export class GeolocationPlugin extends PluginManager<Geolocation> {
  constructor() {
    super({
      PLUGIN_PATH: 'navigator.geolocation',
      PLUGIN_NAME: 'GeolocationPlugin',
      limitsMs: { getCurrentPosition: LONGEST_SEARCH_MS },
    });
  }

  getCurrentPosition(options: PositionOptions): Promise<GeolocationPosition> {
    return this.askBy('getCurrentPosition', (member, ok, err) => member(ok, err, options));
  }

  /** One that fails is followed by the next. */
  watchPosition(report: (fix: GeolocationPosition) => void, options: PositionOptions): number | undefined {
    return this.ex('watchPosition')(report, () => undefined, options);
  }

  clearWatch(watch: number): void {
    this.ex('clearWatch')(watch);
  }
}
