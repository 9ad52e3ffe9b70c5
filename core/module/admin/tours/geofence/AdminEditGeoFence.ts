import { Component, DoCheck, EventEmitter, Input, OnDestroy, Output, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { AdminMap } from 'core/module/admin/tours/geofence/AdminMap';
import { GeoFenceScanner } from 'core/module/scannable/checkpoint/geofence/GeoFenceScanner';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { BootstrapPlugin } from 'core/utils/bootstrap/setup/BootstrapPlugin';
import { NumberStepper } from 'core/utils/forms/number/NumberStepper';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Metres. A phone knows no better where it is; and nobody proves anything within half a kilometre. */
const [MIN_RADIUS, MAX_RADIUS] = [25, 500];
const CAR_RIDE_RADIUS = 80;
const SEARCH_PAUSE_MS = 500;

/** Places a circle on the map, at first around the phone. Stands directly in a screen: it has a footer of its own. */
@Component({
  selector: 'admin-edit-geo-fence',
  imports: [AdminMap, BootstrapPlugin, EmptyList, IonButton, IonContent, IonFooter, NumberStepper, TranslatePipe],
  templateUrl: './AdminEditGeoFence.html',
  styleUrl: './AdminEditGeoFence.scss',
})
export class AdminEditGeoFence implements DoCheck, OnDestroy {
  /** The circle, with its radius as accuracy. It is changed in place. */
  @Input() position?: Position;
  /** To be seen beside it. */
  @Input() tourPoints: readonly TourPoint[] = [];
  @Input() saveButtonLocale: KeyOrText = 'SAVE';
  @Output() readonly save = new EventEmitter<Position>();
  isAuthorized = false;
  readonly isBrowser = inject(Platform).isBrowser;
  readonly dependencies = inject(GeoFenceScanner).getDependencies();
  readonly MIN_RADIUS = MIN_RADIUS;
  readonly CAR_RIDE_RADIUS = CAR_RIDE_RADIUS;
  private readonly hooks = inject(HookService);
  private readonly locations = inject(LocationService);
  private readonly log = inject(Log);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private isSearching = false;
  private isGone = false;
  private readonly deregister = this.hooks.register(this.hooks.HOOK.NEW_POSITION, (found: Position) => {
    const { latitude, longitude, accuracy } = found;
    this.position ??= new Position({ latitude, longitude, accuracy });
  });

  get radius(): number {
    return this.position?.accuracy ?? MIN_RADIUS;
  }

  /** A phone may report a circle larger than anybody can choose: it can be made smaller step by step. */
  get maxRadius(): number {
    return this.radius > MAX_RADIUS ? Infinity : MAX_RADIUS;
  }

  /** The map writes a new fix into the position, too. */
  ngDoCheck(): void {
    if (this.position && !(this.radius >= MIN_RADIUS)) this.position.accuracy = MIN_RADIUS;
  }

  ngOnDestroy(): void {
    this.isGone = true;
    this.deregister();
  }

  readonly onPermissionStatusChange = (isUsable: boolean): void => {
    this.isAuthorized = isUsable;
    void this.search();
  };

  changeRadius(radius: number): void {
    const isLarger = radius > this.radius;
    this.position!.accuracy = isLarger ? Math.min(radius, MAX_RADIUS) : radius;
  }

  setOnFootRadius(): void {
    this.changeRadius(MIN_RADIUS);
    this.toasts.showLongToast('ON_FOOT_RADIUS_SET');
  }

  setCarRideRadius(): void {
    this.changeRadius(CAR_RIDE_RADIUS);
    this.toasts.showLongToast('CAR_RIDE_RADIUS_SET');
  }

  /** Asks the phone until it knows where it is. */
  private async search(): Promise<void> {
    if (this.isSearching) return;
    this.isSearching = true;
    while (this.isAuthorized && !this.position && !this.isGone) {
      await this.time.delay(SEARCH_PAUSE_MS);
      await this.locations.fetchLocation().catch((error: unknown) => void this.log.warn('No position yet', error));
    }
    this.isSearching = false;
  }
}
