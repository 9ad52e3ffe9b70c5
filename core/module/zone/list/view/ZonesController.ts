import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { ZonesDirective } from 'core/module/zone/list/ZonesDirective';
import type { ZonesParams } from 'core/module/zone/list/ZonesPreloader';
import type { Zone } from 'core/module/zone/Zone';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Where the user may work. */
@Component({
  selector: 'zones-view',
  imports: [HeaderTitleElement, IonContent, TranslatePipe, ZonesDirective],
  templateUrl: './ZonesView.html',
})
export class ZonesController {
  aZones?: Zone[] | null;
  private readonly states = inject(StateService);

  beforeEnter(): void {
    this.aZones = this.states.getParams<ZonesParams>().zones;
  }

  afterEnter(): void {
    if (!this.aZones) void this.states.goBack({ fast: true });
  }

  selectZone({ id }: Zone): void {
    void this.states.go(State.ZONE, { zoneId: id });
  }
}
