import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { PositionDAO } from 'core/module/position/PositionDAO';
import { Config } from 'core/utils/config/Config';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';

/** Latitude, longitude and accuracy in metres: 300 m through the yard of the demo company's warehouse. */
// prettier-ignore
const WALK = [
  [51.3056, 9.5338, 50], [51.30577088, 9.53384275, 50], [51.30588124, 9.53382271, 40], [51.30604341, 9.53383387, 20],
  [51.30619409, 9.53373694, 20], [51.30631336, 9.53370572, 20], [51.30649386, 9.53379793, 20],
  [51.30657654, 9.53376839, 10], [51.30677959, 9.53380886, 10], [51.30692507, 9.53375083, 10],
  [51.30699838, 9.53365251, 10], [51.30706119, 9.53347774, 10], [51.30707536, 9.53324398, 10],
  [51.30710556, 9.53308972, 15], [51.30713259, 9.53295643, 15], [51.3071969, 9.53267221, 15],
  [51.30721592, 9.53252147, 10], [51.30732232, 9.532281, 10], [51.30738933, 9.53208217, 10],
  [51.30742541, 9.53176928, 10],
];
const HALF_STEP_MS = 1000;
const AGE_MS = 1000;

/** Lets a developer walk at his desk. */
@Injectable({ providedIn: 'root' })
export class LocationMocking {
  private readonly config = inject(Config);
  private readonly devices = inject(DeviceDAO);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly positions = inject(PositionDAO);
  private readonly time = inject(Time);

  init(): void {
    const { location } = this.config.stage.dev;
    if (this.platform.isDevice) location.mock = { path: false, radius: false };
    else if (location.mock.path) void this.walk();
  }

  /** Until the page is loaded anew. */
  private async walk(): Promise<void> {
    for (let step = 0; ; step = (step + 1) % WALK.length) {
      await this.time.delay(HALF_STEP_MS);
      const [latitude, longitude, accuracy] = WALK[step];
      this.feed(new Position({ latitude, longitude, accuracy, recordedTimestamp: Date.now() - AGE_MS }));
      await this.time.delay(HALF_STEP_MS);
    }
  }

  private feed(position: Position): void {
    this.hooks.execute(this.hooks.HOOK.NEW_POSITION, position);
    if (!this.devices.getSettings()?.gps.intervalInMs) return;
    this.positions
      .pushPosition(position)
      .catch((error: unknown) => void this.log.warn('Position of the walk not sent', error));
  }
}

/** Start-up step. */
export function startLocationMocking(): void {
  if (!service(Config).stage.debug) return;
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.APP_LOADED, () => service(LocationMocking).init());
}
