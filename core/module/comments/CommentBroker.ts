import { Injectable } from '@angular/core';
import { Broker, type BrokerCall } from 'core/utils/http/Broker';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type CommentCall = Pick<BrokerCall, '$reqId' | 'ticketLineSpot'>;

/** The comments of anything that has some. Its route is the `thread`: "case/7". */
@Injectable({ providedIn: 'root' })
export class CommentBroker extends Broker {
  /** Without a parent it is no answer; some threads want to read null then. Gives the id of the new comment. */
  createComment(
    thread: string,
    message: string,
    reply_comment_id: number | null | undefined,
    call: CommentCall,
  ): Promise<RequestTicket<number>> {
    return this.httpPost(`${thread}/comments`, {
      ...call,
      data: { message, reply_comment_id },
      offline: true,
      matter: matterOf(thread),
      description: { type: 'COMMENT_CREATED', details: message },
      responseMapper: new CaseIdResponseMapper(),
    });
  }

  // The id is missing as long as the request waits for it.

  editComment(
    thread: string,
    commentId: number | undefined,
    message: string,
    call: CommentCall = {},
  ): Promise<RequestTicket> {
    return this.httpPut(`${thread}/comment/{commentId}`, {
      ...call,
      ids: { commentId },
      data: { message },
      offline: true,
      matter: matterOf(thread),
      description: { type: 'COMMENT_CREATED', details: message },
    });
  }

  deleteComment(thread: string, commentId: number | undefined, call: CommentCall = {}): Promise<RequestTicket> {
    return this.httpDelete(`${thread}/comment/{commentId}`, {
      ...call,
      ids: { commentId },
      offline: true,
      matter: matterOf(thread),
      description: { type: 'COMMENT_DELETED' },
    });
  }
}

/** An answer comes after its comment, and what was written last stays. */
function matterOf(thread: string): string {
  return `comments of ${thread}`;
}
