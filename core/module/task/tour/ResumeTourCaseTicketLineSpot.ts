/*
 * Is the counterpart of the waiting pause: it takes the walk's id from the reply to the start and
 * passes it, with itself, to the broker that ends the pause.
 */
import type { CreatedTourCase } from 'core/module/task/tour/CreateTourCaseResponseMapper';
import { TourCaseBroker } from 'core/module/task/tour/TourCaseBroker';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** The end of a pause that waits for the server's id of its walk. */
export class ResumeTourCaseTicketLineSpot extends TicketLineSpot {
  constructor(parameters?: Partial<ResumeTourCaseTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.ResumeTourCaseTicketLineSpot);
    this.construct(parameters, serialized);
  }

  onResolve(created?: CreatedTourCase): Promise<RequestTicket> {
    // The id is read only now, not when the spot is made, because it was not known then.
    return service(TourCaseBroker).resumeCase(created?.id, this);
  }
}
