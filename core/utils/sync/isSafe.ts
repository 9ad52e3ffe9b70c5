import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** The server's answer, or the ticket of a request that waits in the queue. */
export type Sent = HTTPResponse | RequestTicket;

/** Whether the user may read that it is done. On a full phone only the running app has it, and he was told so. */
export function isSafe(sent: Sent): boolean {
  return !('isStored' in sent) || sent.isStored();
}
