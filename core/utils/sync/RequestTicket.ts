import { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { SyncService } from 'core/utils/sync/SyncService';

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

  /** Whether the server still has to get the request, also one that was queued before a restart. */
  async isWaiting(): Promise<boolean> {
    return !!this.$reqId && service(SyncService).isWaiting(this.$reqId);
  }

  /** Like `isWaiting`, at once: false as long as the queue cannot tell. */
  isInQueue(): boolean {
    return !!this.$reqId && service(SyncService).isInQueue(this.$reqId);
  }

  /** What was kept of the reply, also after a restart. Nothing as long as there is none. */
  async getReply(): Promise<unknown> {
    return this.$reqId ? service(SyncService).getReply(this.$reqId) : undefined;
  }

  /** False on a full phone, as long as only the running app has the request: the user was told, and nothing is "saved". */
  isStored(): boolean {
    return !this.$reqId || service(SyncService).isStored(this.$reqId);
  }
}
