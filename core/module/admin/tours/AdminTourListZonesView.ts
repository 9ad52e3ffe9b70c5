/*
 * Reuses the zone list with its template and changes one thing: choosing a zone opens the tours
 * screen and hands it that zone as a parameter.
 */
import { Component } from '@angular/core';
import { ZONES_VIEW, ZonesController } from 'core/module/zone/list/view/ZonesController';
import type { Zone } from 'core/module/zone/Zone';
import { State } from 'core/utils/navigation/State';

/** The site whose tours are set up. */
@Component({
  selector: 'admin-tour-zones-view',
  imports: ZONES_VIEW,
  templateUrl: '../../zone/list/view/ZonesView.html',
})
export class AdminTourListZonesView extends ZonesController {
  override selectZone(zone: Zone): void {
    void this.states.go(State.ADMIN_TOURS, { zone });
  }
}
