/*
 * Reuses the shared zone list and its template, and replaces only what a tap on a zone does: it
 * leads on to the choice of the checkpoint to swap.
 */
import { Component } from '@angular/core';
import { ZONES_VIEW, ZonesController } from 'core/module/zone/list/view/ZonesController';
import type { Zone } from 'core/module/zone/Zone';
import { State } from 'core/utils/navigation/State';

/** The site where a tag is exchanged. */
@Component({
  selector: 'admin-swap-zones-view',
  imports: ZONES_VIEW,
  templateUrl: '../../zone/list/view/ZonesView.html',
})
export class AdminSwapListZonesController extends ZonesController {
  override selectZone(zone: Zone): void {
    // This state gets the id alone, not the zone object.
    void this.states.go(State.ADMIN_SELECT_CHECKPOINT_FOR_SWAP, { zoneId: zone.id });
  }
}
