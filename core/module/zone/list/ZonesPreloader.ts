import { Injectable, inject } from '@angular/core';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

export interface ZonesParams {
  zones?: Zone[] | null;
}

/** Brings a screen the list of the user's sites. */
@Injectable({ providedIn: 'root' })
export class ZonesPreloader extends ControllerPreloader<ZonesParams> {
  private readonly zones = inject(ZoneDAO);

  protected override async forward(canceller: Promise<void>, params: ZonesParams): Promise<void> {
    params.zones = await this.zones.listForUser(canceller);
  }

  protected override async back(canceller: Promise<void>, params: ZonesParams): Promise<void> {
    if (!params.zones) await this.forward(canceller, params).catch(() => undefined); // the screen goes further back
  }
}
