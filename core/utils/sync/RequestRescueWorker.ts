import { Injectable, inject } from '@angular/core';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { Log } from 'core/utils/log/Log';
import { LogWriter } from 'core/utils/log/LogWriter';
import { withoutSecrets } from 'core/utils/sync/withoutSecrets';

/** Writes what a dropped request held into the log, from where support can bring it back. */
@Injectable({ providedIn: 'root' })
export class RequestRescueWorker {
  private readonly log = inject(Log);
  private readonly writer = inject(LogWriter);

  /** Resolves when it is written. */
  async logPayload(
    message: string | undefined,
    request?: { url?: string; data?: unknown } | null,
    failure?: unknown,
  ): Promise<void> {
    if (!request?.data) return;
    if (message) {
      const { stack, data } = failure instanceof HTTPReject ? failure : { stack: String(failure), data: undefined };
      this.log.error(`Sync error: ${message}`, failure ? [request.url, stack, data] : request.url);
    }
    try {
      // Each one counts, also when many are dropped at once: the limit of the log is passed by.
      await this.writer.store(`Payload: ${JSON.stringify({ payload: withoutSecrets(request.data) })}`);
    } catch (error) {
      this.log.warn('Payload not written', error); // the user is told in any case
    }
  }
}
