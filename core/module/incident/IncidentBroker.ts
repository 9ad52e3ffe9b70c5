import { Injectable } from '@angular/core';
import type { IncidentRecord } from 'core/module/incident/IncidentRecord';
import type { IncidentTypeRecord } from 'core/module/incident/IncidentTypeRecord';
import { Broker } from 'core/utils/http/Broker';
import type { EntityReply } from 'core/utils/http/ResultResolverService';

type Canceller = PromiseLike<unknown>;

@Injectable({ providedIn: 'root' })
export class IncidentBroker extends Broker {
  getLastIncidents(
    zoneId: number | undefined,
    canceller?: Canceller,
  ): Promise<EntityReply<Omit<IncidentRecord, 'entities'>> | null> {
    const ids = { zoneId };
    return this.httpGet('incidents/result?page=1&results=10&query=tree|=|zone:{zoneId}', { ids, canceller });
  }

  getMostFrequentIncidents(
    zoneId: number | undefined,
    canceller?: Canceller,
  ): Promise<(IncidentTypeRecord & { amount: number })[] | null> {
    return this.httpGet('incidents/mostOccurrenceTypes?zoneId={zoneId}', { ids: { zoneId }, canceller });
  }
}
