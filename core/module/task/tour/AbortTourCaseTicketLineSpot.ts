import type { CreatedTourCase } from 'core/module/task/tour/CreateTourCaseResponseMapper';
import { TourCaseBroker } from 'core/module/task/tour/TourCaseBroker';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** The end of a walk that waits for the server's id of it. */
export class AbortTourCaseTicketLineSpot extends TicketLineSpot {
  /** The reason that the user has chosen, and his notes. */
  userSelection?: string;
  remarks?: string;

  constructor(parameters?: Partial<AbortTourCaseTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.AbortTourCaseTicketLineSpot);
    this.construct(parameters, serialized);
  }

  onResolve(created?: CreatedTourCase): Promise<RequestTicket> {
    return service(TourCaseBroker).abortCase(created?.id, this.userSelection, this.remarks, this);
  }
}
