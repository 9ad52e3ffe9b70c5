import { ClosedException } from 'core/utils/errors/$error';
import type { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { service } from 'core/utils/service';
import { RequestRows } from 'core/utils/sync/RequestRows';
import { SyncCleanupService } from 'core/utils/sync/SyncCleanupService';
import type { Unwritten } from 'core/utils/sync/Unwritten';
import { CURRENT_USER, CurrentUser } from 'core/utils/tokens/CURRENT_USER';

/** The queue during one login. What is still under way when the login ends finds it closed. */
export class UserQueue {
  readonly rows: RequestRows;
  /** Who waits for the outcome of a request, by its id. */
  private readonly callbacks = new Map<string, NonNullable<HTTPReqOptions['onSync']>>();
  private readonly cancellers = new Set<() => void>();
  isLoaded = false;
  private isClosed = false;
  private loading?: Promise<void>;

  constructor(
    readonly user: CurrentUser,
    unwritten: Unwritten,
  ) {
    this.rows = new RequestRows(user, unwritten);
  }

  /** Finds what earlier logins have left. The next call tries again when that failed. */
  load(): Promise<void> {
    this.loading ??= service(SyncCleanupService)
      .cleanup(this.rows)
      .then(() => void (this.isLoaded = true))
      .catch((error: unknown) => {
        this.loading = undefined;
        throw error;
      });
    return this.loading;
  }

  /** Nothing goes out under the name of another user. */
  check(): void {
    if (this.isClosed || service(CURRENT_USER).getCurrent()?.id !== this.user.id) throw new ClosedException();
  }

  close(): void {
    this.isClosed = true;
    this.callbacks.clear();
    for (const cancel of this.cancellers) cancel();
  }

  /**
   * Sends something with a canceller that resolves when the login ends. It may have ended during whatever was waited for
   * before, the copy of a photo for instance.
   */
  async untilClosed<T>(send: (canceller: Promise<void>) => Promise<T>): Promise<T> {
    this.check();
    let cancel!: () => void;
    const canceller = new Promise<void>((resolve) => (cancel = resolve));
    this.cancellers.add(cancel);
    try {
      return await send(canceller);
    } finally {
      this.cancellers.delete(cancel);
    }
  }

  expect({ $reqId, onSync }: HTTPReqOptions): void {
    // Whoever holds the ticket of a placeholder waits for the request that was made from it.
    if (onSync && !this.callbacks.has($reqId)) this.callbacks.set($reqId, onSync);
  }

  answer({ $reqId, firstTryTimestamp }: HTTPReqOptions, data: unknown): void {
    this.callbacks.get($reqId)?.(data, firstTryTimestamp);
    this.callbacks.delete($reqId);
  }

  forget(reqId: string | undefined): void {
    if (reqId) this.callbacks.delete(reqId);
  }
}
