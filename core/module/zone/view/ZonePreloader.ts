import { Injectable, inject } from '@angular/core';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

interface ZoneParams {
  zoneId?: number;
}

/** Opens a site. On the way back from its screens it is still open. */
@Injectable({ providedIn: 'root' })
export class ZonePreloader extends ControllerPreloader<ZoneParams> {
  private readonly zones = inject(ZoneDAO);

  protected override forward(canceller: Promise<void>, { zoneId }: ZoneParams): Promise<unknown> {
    return this.zones.get({ id: zoneId }, canceller);
  }
}
