import { Injectable } from '@angular/core';
import type { ZoneRecord, ZoneSummary } from 'core/module/zone/ZoneRecord';
import { Broker } from 'core/utils/http/Broker';

@Injectable({ providedIn: 'root' })
export class ZoneBroker extends Broker {
  listForUser(canceller?: PromiseLike<unknown>): Promise<ZoneSummary[]> {
    return this.httpGet('zones', { canceller });
  }

  get(zoneId: number | undefined, canceller?: PromiseLike<unknown>): Promise<ZoneRecord> {
    return this.httpGet('zone/{zoneId}', { ids: { zoneId }, canceller });
  }
}
