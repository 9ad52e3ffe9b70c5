/*
 * Sends a follow-up report whose text is complete only when the id of the first one is known. The
 * post passes the spot itself along with the ticket.
 */
import { Http } from 'core/utils/http/Http';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** A second report that names the first by the id that the server gave it. */
export class FollowUpSpot extends TicketLineSpot {
  notes = '';

  constructor(parameters?: { ticket?: RequestTicket; notes?: string }, serialized?: boolean) {
    super(SerializerMapping.MemoCommentReplyTicketLineSpot);
    this.construct(parameters, serialized);
  }

  /**
   * Notes "B" and a parentId of 7 give the text "B 7", so the report on the server shows which id
   * was used.
   */
  onResolve(parentId?: number): Promise<RequestTicket> {
    const body = { zoneId: 11, occurrenceTypeId: 601, notes: `${this.notes} ${parentId}` };
    return service(Http).post(service(UrlBuilder).get('incidents'), body, {
      offline: true,
      matter: null,
      ticketLineSpot: this,
      description: { type: 'CAPTURE_EVENT', details: this.notes },
    });
  }
}
