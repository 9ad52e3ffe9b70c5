import { Component, Input, OnInit } from '@angular/core';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { placeOnMap } from 'core/module/task/tour/ui/map/placeOnMap';
import type { Position } from 'core/utils/geolocation/Position';
import { GoogleMap } from 'core/utils/map/GoogleMap';
import type { MapMode } from 'core/utils/map/NativeMap';
import { POIManager } from 'core/utils/map/POIManager';

/** The geofences of a tour, on a map as high as the content of its screen. */
@Component({
  selector: 'admin-map',
  imports: [GoogleMap],
  template: '<google-map [poiManager]="poiManager" [mode]="mode" [position]="position" />',
  styles: ':host { display: block; height: 100%; }',
})
export class AdminMap implements OnInit {
  /** Those with other checkpoints are passed over. */
  @Input({ required: true }) tourPoints: readonly TourPoint[] = [];
  @Input() mode: MapMode = 'overview';
  /** The one that is edited. It is changed in place, its radius being the accuracy. */
  @Input() position?: Position;
  readonly poiManager = new POIManager({ overview: true });

  ngOnInit(): void {
    for (const point of this.tourPoints) {
      if (point.checkpoint instanceof CircularGeoFence) {
        this.poiManager.POIs.push(placeOnMap(point, point.checkpoint));
      }
    }
  }
}
