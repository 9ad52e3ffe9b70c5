import type { Envelope } from 'core/utils/http/Envelope';
import { Model } from 'core/utils/model/Model';

/**
 * Decides what is kept of the reply to a queued request. It is stored with the request, so each kind is a data class
 * of its own: registered, and closing its constructor with `construct`.
 */
export abstract class ResponseMapper extends Model {
  map(reply: Envelope): unknown {
    return reply.result;
  }
}
