import { Injectable } from '@angular/core';
import type { IncidentRecord } from 'core/module/incident/IncidentRecord';
import type { IncidentTypeRecord } from 'core/module/incident/IncidentTypeRecord';
import { SaveIncidentRM } from 'core/module/incident/SaveIncidentRM';
import type { FormBody } from 'core/module/task/form/formBody';
import { Broker } from 'core/utils/http/Broker';
import type { EntityReply } from 'core/utils/http/ResultResolverService';
import { Priority } from 'core/utils/Priority';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import type { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

type Canceller = PromiseLike<unknown>;

/** An incident as it is sent, with its form if it has one. */
export interface IncidentBody extends Partial<FormBody> {
  zoneId?: number;
  notes: string;
  amount: number;
  occurrenceTypeId?: number;
  /** Photos follow. */
  hasMedia: boolean;
  /** Without it the server takes the time of the request. */
  date?: string;
  tourId?: number;
  tourpointId?: number;
  scannableId?: number;
}

interface IncidentPhoto {
  /** Missing as long as the photo waits for it. */
  incidentCaseId?: number;
  /** Path on the phone. */
  file: string;
  /** How many photos the incident has. */
  totalAmount: number;
}

@Injectable({ providedIn: 'root' })
export class IncidentBroker extends Broker {
  saveIncident(
    data: IncidentBody,
    typeName?: string,
    attachLocation?: boolean,
    $reqId?: string,
  ): Promise<RequestTicket> {
    return this.httpPost('incidents', {
      data,
      offline: true,
      matter: null,
      attachLocation,
      description: { type: 'TRACK_INCIDENT', details: typeName },
      ...($reqId && { $reqId }),
      responseMapper: new SaveIncidentRM(), // an app that dies now also knows by the kept reply that it was sent
    });
  }

  uploadIncidentImage(photo: IncidentPhoto, ticketLineSpot: TicketLineSpot, $reqId?: string): Promise<RequestTicket> {
    const { incidentCaseId, ...data } = photo;
    return this.httpPost('incident/{incidentCaseId}/files', {
      ids: { incidentCaseId },
      data,
      offline: true,
      matter: null, // one that cannot be sent holds up no other
      priority: Priority.LOW,
      description: { type: 'INCIDENT_IMAGE' },
      fileName: 'image.jpg',
      uploadLocale: 'UPLOADING_EVENT_IMAGE',
      ticketLineSpot,
      ...($reqId && { $reqId, uniqueMarker: $reqId }),
      responseMapper: new CaseIdResponseMapper(), // as with the incident itself
    });
  }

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
