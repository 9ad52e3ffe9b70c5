import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { ZonesDirective } from 'core/module/zone/list/ZonesDirective';
import type { ZonesParams } from 'core/module/zone/list/ZonesPreloader';
import type { Zone } from 'core/module/zone/Zone';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** For every screen that extends this one to choose a site for something else. */
export const ZONES_VIEW = [HeaderTitleElement, IonContent, TranslatePipe, ZonesDirective];

/** Where the user may work. */
@Component({
  selector: 'zones-view',
  imports: ZONES_VIEW,
  templateUrl: './ZonesView.html',
})
export class ZonesController {
  aZones?: Zone[] | null;
  protected readonly states = inject(StateService);

  beforeEnter(): void {
    this.aZones = this.states.getParams<ZonesParams>().zones;
  }

  afterEnter(): void {
    if (!this.aZones) void this.states.goBack({ fast: true });
  }

  selectZone(zone: Zone): void {
    void this.states.go(State.ZONE, { zoneId: zone.id });
  }
}
