/*
 * Keeps what is needed to send a reply, an edit or a deletion whose comment has no usable id yet.
 * `CommentDAO` fills in the step and calls `onResolve`, which passes the matching call to the
 * broker together with this spot.
 */
import { CommentBroker } from 'core/module/comments/CommentBroker';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** An answer, a new text or a deletion that waits for the server's id of its comment. */
export class CommentTicketLineSpot extends TicketLineSpot {
  step: 'reply' | 'edit' | 'delete' = 'reply';
  thread = '';
  message = '';

  constructor(parameters?: Partial<CommentTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.CommentTicketLineSpot);
    this.construct(parameters, serialized);
  }

  /**
   * `CommentDAO` calls it without an id, so the request is first made with `commentId` undefined.
   */
  onResolve(commentId?: number): Promise<RequestTicket> {
    const { step, thread, message, $reqId } = this;
    const broker = service(CommentBroker);
    // Only a reply is given a `$reqId` by `CommentDAO`: that of the new comment's own ticket, by
    // which its id is recognized later.
    const call = { ticketLineSpot: this, ...($reqId && { $reqId }) };
    if (step === 'reply') return broker.createComment(thread, message, commentId, call);
    if (step === 'edit') return broker.editComment(thread, commentId, message, call);
    return broker.deleteComment(thread, commentId, call);
  }
}
