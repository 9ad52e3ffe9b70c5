import { IncidentBroker } from 'core/module/incident/IncidentBroker';
import type { CreatedIncident } from 'core/module/incident/SaveIncidentRM';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** A photo that waits for the server's id of its incident. */
export class UploadIncidentImageTicketLineSpot extends TicketLineSpot {
  picturePath?: string;
  totalPictureAmount?: number;
  /** Tells the photos of an incident apart. */
  number?: number;

  constructor(parameters?: Partial<UploadIncidentImageTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.UploadIncidentImageTicketLineSpot);
    this.construct(parameters, serialized);
  }

  /** Replies that were stored by older versions are the bare id. */
  onResolve(created?: CreatedIncident | number): Promise<RequestTicket> {
    const incidentCaseId = typeof created === 'object' ? created.id : created;
    const photo = { incidentCaseId, file: this.picturePath!, totalAmount: this.totalPictureAmount! };
    const id = this.number === undefined ? undefined : photoIdOf(this.ticket, this.number);
    return service(IncidentBroker).uploadIncidentImage(photo, this, id);
  }
}

/** Of the request for a photo, also after a restart. */
export function photoIdOf(incident: RequestTicket | undefined, number: number): string {
  return `${incident?.$reqId}-photo-${number}`;
}
