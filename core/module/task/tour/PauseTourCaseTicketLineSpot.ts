/*
 * Carries no data of its own: once the reply to the walk's start has arrived, it passes the id
 * from it, together with itself, to the broker that sends the pause.
 */
import type { CreatedTourCase } from 'core/module/task/tour/CreateTourCaseResponseMapper';
import { TourCaseBroker } from 'core/module/task/tour/TourCaseBroker';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** A pause that waits for the server's id of its walk. */
export class PauseTourCaseTicketLineSpot extends TicketLineSpot {
  constructor(parameters?: Partial<PauseTourCaseTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.PauseTourCaseTicketLineSpot);
    this.construct(parameters, serialized);
  }

  onResolve(created?: CreatedTourCase): Promise<RequestTicket> {
    // Without a reply the id is undefined, and the call is made all the same.
    return service(TourCaseBroker).pauseCase(created?.id, this);
  }
}
