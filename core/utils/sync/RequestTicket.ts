import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/**
 * What the sender of a queued request gets at once. Stored with a record it keeps the id, by which later requests find
 * the reply; the promise belongs to the running app.
 */
export class RequestTicket<T = unknown> extends Model {
  $reqId?: string;
  /** Resolves with what was kept of the reply, or with the server's refusal. Never rejects. */
  onSync?: Promise<T>;

  constructor(parameters?: Partial<Pick<RequestTicket<T>, '$reqId' | 'onSync'>>, serialized?: boolean) {
    super(SerializerMapping.RequestTicket);
    this.construct(parameters, serialized);
  }
}
