/*
 * Shows the circular geofences of a walk as points on a map and ticks them off as they are
 * visited. ngOnInit builds the points once from the input and keeps each both in the POIManager
 * for the map and in a lookup for the visits. The visit hook then finds the point by its case and
 * changes that shared object.
 */
import { Component, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { placeOnMap } from 'core/module/task/tour/ui/map/placeOnMap';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { GoogleMap } from 'core/utils/map/GoogleMap';
import { POIManager } from 'core/utils/map/POIManager';
import type { PointOfInterest } from 'core/utils/map/PointOfInterest';

/** Helps to find the geofences of a walk. */
@Component({
  selector: 'tour-map',
  imports: [GoogleMap],
  template: `@if (tourPointCases?.length) {
    <div><google-map [poiManager]="poiManager" mode="navigation" [animate]="true" /></div>
  }`,
  styles: 'div { height: 370px; }',
})
export class TourMap implements OnInit, OnDestroy {
  @Input() tourPointCases?: TourPointCase[];
  readonly poiManager = new POIManager();
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly points = new Map<string, PointOfInterest>();
  /**
   * Registered while the component is created, so hooks must be declared above it. The returned
   * function is kept for ngOnDestroy; without that call the hook would go on holding a destroyed
   * map.
   */
  private readonly deregister = this.hooks.register(this.hooks.HOOK.TOUR_POINT_CASE_VISITED, (visited: TourPointCase) =>
    this.markAsVisited(visited),
  );

  ngOnInit(): void {
    for (const tourPointCase of this.tourPointCases ?? []) {
      const { tourPoint, visited } = tourPointCase;
      const fence = tourPoint?.checkpoint;
      // Also skips cases without a tour point or checkpoint, since undefined is no instance of the
      // class. That is why tourPoint can be asserted below.
      if (!(fence instanceof CircularGeoFence)) continue;
      const point = placeOnMap(tourPoint!, fence, visited);
      this.points.set(tourPointCase.$s.h, point);
      this.poiManager.POIs.push(point);
    }
  }

  ngOnDestroy(): void {
    this.deregister();
  }

  private markAsVisited({ $s }: TourPointCase): void {
    const point = this.points.get($s.h);
    if (!point) return; // a tag or a beacon
    if (point.checked) return void this.log.warn('POI already visited', point.label);
    point.checked = true;
    // The optional call lets a visit count even when the controls offer no markAsVisited: checked
    // is already set on the point.
    this.poiManager.controls.markAsVisited?.(point);
  }
}
