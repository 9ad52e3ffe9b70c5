import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { ellipse, locationOutline } from 'ionicons/icons';
import { HeaderEntry, type HeaderNotification } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { Color } from 'core/utils/Color';
import { Config } from 'core/utils/config/Config';
import { LocationDialog } from 'core/utils/geolocation/dialog/LocationDialog';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { LocationTools } from 'core/utils/geolocation/LocationTools';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';

addIcons({ ellipse, locationOutline });

const LISTED = 10;
/** Nearer fixes are those of somebody who stands still. */
const LEAST_DISTANCE_METRES = 5;

/** The entry of the bar that tells a guard whether he is tracked, and where he has been last. */
@Injectable({ providedIn: 'root' })
export class LocationModal {
  private readonly config = inject(Config);
  private readonly header = inject(HeaderService);
  private readonly hooks = inject(HookService);
  private readonly locations = inject(LocationService);
  private readonly modals = inject(ModalService);
  private readonly settings = inject(DEVICE_SETTINGS);
  private readonly tools = inject(LocationTools);
  private readonly dot: HeaderNotification = { icon: 'ellipse' };
  private readonly entry = new HeaderEntry({
    label: 'GPS',
    icon: 'location-outline',
    notification: this.dot,
    open: () => this.openModal(),
  });
  /** Newest first. */
  private positions: Position[] = [];
  private clean: (() => void)[] = [];

  init(): void {
    this.hooks.register(this.hooks.HOOK.LOGIN_COMPLETE, () => this.add());
    this.hooks.register(this.hooks.HOOK.RESET_APP, () => this.remove());
  }

  openModal(): void {
    this.locations.fetchLocation(true).catch(() => undefined); // the list shows what there is
    void this.modals.create({
      component: LocationDialog,
      name: 'LocationModal',
      scopeParams: this.positions,
      fitContent: true,
      backdropClickToClose: false,
    });
  }

  private add(): void {
    this.remove();
    if (!this.settings.getSettings()?.gps?.intervalInMs) return;
    this.header.add(this.entry);
    this.entry.priority = Priority.MEDIUM;
    this.showTracking(this.locations.isRecording || this.config.stage.dev.location.mock.path);
    this.addLocation(this.locations.currentPosition);

    const { HOOK } = this.hooks;
    const follow = () => this.showTracking(this.locations.isRecording);
    this.clean = [
      this.hooks.register(HOOK.LOCATION_TRACKING_STARTED, follow),
      this.hooks.register(HOOK.LOCATION_TRACKING_STOPPED, follow),
      this.hooks.register(HOOK.LOCATION_ENABLED, follow),
      this.hooks.register(HOOK.LOCATION_DISABLED, follow),
      this.hooks.register(HOOK.NEW_POSITION, (position: Position) => this.addLocation(position), {
        foregroundOnly: true,
      }),
      this.hooks.register(HOOK.APP_RESUMED, () => (this.entry.priority = Priority.LOW), { cleanupOnExecution: true }),
    ];
  }

  private remove(): void {
    this.header.remove(this.entry);
    this.positions = [];
    for (const step of this.clean.splice(0)) step();
  }

  private showTracking(isTracked: boolean): void {
    this.dot.color = isTracked ? Color.BALANCED : Color.ASSERTIVE;
  }

  /** Into the same list: the open dialog shows it. */
  private addLocation(position?: Position): void {
    const { positions } = this;
    if (!position) return;
    if (positions.length && this.tools.distanceInMeter(position, positions[0]) < LEAST_DISTANCE_METRES) return;
    positions.unshift(position);
    positions.splice(LISTED);
  }
}

/** Start-up step. */
export function startLocationModal(): void {
  service(LocationModal).init();
}
