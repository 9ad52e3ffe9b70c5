/*
 * Shows the shared zone list with its usual template; choosing a zone opens the state in which a
 * checkpoint is added to it.
 */
import { Component } from '@angular/core';
import { ZONES_VIEW, ZonesController } from 'core/module/zone/list/view/ZonesController';
import type { Zone } from 'core/module/zone/Zone';
import { State } from 'core/utils/navigation/State';

/** The site that gets a new checkpoint. */
@Component({ selector: 'admin-zones-view', imports: ZONES_VIEW, templateUrl: '../../zone/list/view/ZonesView.html' })
export class AdminZonesController extends ZonesController {
  override selectZone(zone: Zone): void {
    // The whole zone travels along here, not just its id.
    void this.states.go(State.ADMIN_ADD_CHECKPOINT, { zone });
  }
}
