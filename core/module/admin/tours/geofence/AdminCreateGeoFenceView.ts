/*
 * Lets a circle be placed beside the tour's existing points and passes it on to the form for a new
 * point. The embedded editor does the placing and emits a position; this screen turns it into a
 * checkpoint and hands it over with the tour as navigation parameters. The checkpoint has no id
 * yet, and by that the later saving knows that it must be registered first.
 */
import { Component, inject } from '@angular/core';
import { AdminEditGeoFence } from 'core/module/admin/tours/geofence/AdminEditGeoFence';
import { circleAt } from 'core/module/admin/tours/TourPointEditor';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import type { Position } from 'core/utils/geolocation/Position';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { askBeforeLeaving } from 'core/utils/popup/askBeforeLeaving';

interface GeoFenceParams {
  tour?: Tour | null;
  tourId?: number;
  /** All of the tour. */
  tourPoints?: TourPoint[] | null;
  /** Where the new checkpoint is registered. */
  zoneId?: number | null;
}

/** Places the geofence of a new tour point. Nothing is sent before the point itself is saved. */
@Component({
  selector: 'admin-create-geo-fence-view',
  imports: [AdminEditGeoFence, HeaderTitleElement],
  template: `
    <header-title [main]="tour?.name" secondary="CREATE_GPS_POINT" />
    <admin-edit-geo-fence saveButtonLocale="APPLY" [tourPoints]="tourPoints" (save)="save($event)" />
  `,
})
export class AdminCreateGeoFenceView {
  private readonly states = inject(StateService);
  private readonly params = this.states.getParams<GeoFenceParams>();
  readonly tour = this.params.tour;
  /**
   * Missing or null points become an empty list, so the editor can still place a circle.
   */
  readonly tourPoints = this.params.tourPoints ?? [];

  readonly mayLeave = askBeforeLeaving();

  /** Somebody has come here by an address. */
  afterEnter(): void {
    if (!this.tour) void this.states.goBack({ fast: true });
  }

  save(place: Position): void {
    const { tour, tourId, zoneId } = this.params;
    // The accuracy becomes the radius: a position with accuracy 90 gives a circle of 90 m. A null
    // zone id is turned into undefined, so the parent then stands there without an id.
    const checkPoint = new CircularGeoFence({ ...circleAt(place), parent: { id: zoneId ?? undefined } });
    void this.states.go(State.ADMIN_TOUR_POINT_CREATE, { tour, tourId, checkPoint });
  }
}
