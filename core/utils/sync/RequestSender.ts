import { Injectable, inject } from '@angular/core';
import { ClosedException, ConnectionFailedException } from 'core/utils/errors/$error';
import type { Envelope } from 'core/utils/http/Envelope';
import { HTTPDecorator } from 'core/utils/http/HTTPDecorator';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';
import { Serializer } from 'core/utils/storage/Serializer';
import { FailedRequests } from 'core/utils/sync/FailedRequests';
import { GivenUpRequests } from 'core/utils/sync/GivenUpRequests';
import { QueuedFiles } from 'core/utils/sync/QueuedFiles';
import type { QueuedRow } from 'core/utils/sync/QueuedRow';
import { keptReply } from 'core/utils/sync/StoredReplies';
import type { UserQueue } from 'core/utils/sync/UserQueue';
import { Time } from 'core/utils/time/Time';
import { SESSION_CHECK } from 'core/utils/tokens/SESSION_CHECK';

/** Whoever stands before the server got no answer from it. */
const GATEWAY_ERRORS = [502, 503, 504];
const CHECK_LIMIT_MS = 5000;

/** Sends one request of the queue, and decides from the outcome what becomes of its row. */
@Injectable({ providedIn: 'root' })
export class RequestSender {
  private readonly failed = inject(FailedRequests);
  private readonly files = inject(QueuedFiles);
  private readonly givenUp = inject(GivenUpRequests);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly serializer = inject(Serializer);
  private readonly time = inject(Time);

  /** Rejects when there is no use in sending others now. */
  async send(queue: UserQueue, row: QueuedRow): Promise<void> {
    const stored = await this.failed.read(queue, row);
    if (!stored) return queue.rows.index.remove(row);
    let request: HTTPRequest;
    try {
      request = this.serializer.deserialize(stored) as HTTPRequest;
    } catch (error) {
      return this.failed.setAside(queue, row, stored, error);
    }
    queue.check();
    this.hooks.execute(this.hooks.HOOK.OFFLINE_REQUEST_SYNC, request);
    request.synchronizing = true;
    let reply: unknown;
    try {
      const { method, url, data, options } = request;
      if (typeof data?.file === 'string') data.file = await this.files.find(options!.$reqId, data.file);
      const call = { method: method!, url: url!, data: method === 'DELETE' ? undefined : data };
      reply = await queue.untilClosed((canceller) =>
        service(HTTPDecorator).dispatch({ ...call, options: { ...options, timeout: canceller } }),
      );
    } catch (failure) {
      return await this.onFailure(queue, row, request, failure);
    } finally {
      request.synchronizing = undefined;
    }
    if (reply instanceof HTTPResponse) await this.onReply(queue, row, request, reply);
    else await this.onNothingSent(queue, row, request, reply);
  }

  private async onReply(queue: UserQueue, row: QueuedRow, request: HTTPRequest, reply: HTTPResponse): Promise<void> {
    const options = request.options!;
    const kept = keptReply(options.$reqId, this.map(request, reply.data), reply.timestamp);
    queue.rows.index.isOver ||= row.endsSession;
    queue.answer(options, kept.data);
    this.hooks.execute(this.hooks.HOOK.OFFLINE_REQUEST_SYNCED, kept, request);
    if (options.responseMapper) this.log.file.debug('Saving response for child requests', kept);
    await queue.rows.settle(row, options.responseMapper ? kept : undefined);
  }

  private async onFailure(queue: UserQueue, row: QueuedRow, request: HTTPRequest, failure: unknown): Promise<void> {
    if (failure instanceof ClosedException) throw failure;
    if (!(failure instanceof HTTPReject)) return this.failed.count(queue, row, request, failure);
    const { interrupted, sessionExpired, maintenance } = failure;
    if (await this.isAloneUnanswered(queue, row, failure)) {
      if (row.stepAside(failure.timedOut)) return queue.rows.index.noteChange(row);
      // What a life may hang on is tried again in each pass. The reports of a whole shift need not wait for it.
      if (row.priority >= Priority.HIGH && (await this.areOthersAnswered(queue))) return;
    }
    if (sessionExpired || maintenance || (await this.isCutOff(queue, row, failure))) {
      throw new ConnectionFailedException();
    }
    if (isRefusal(failure)) {
      await this.givenUp.report(queue.user, request, 'Unknown error', failure);
      queue.answer(request.options!, failure.data);
      return queue.rows.settle(row);
    }
    if (!interrupted) this.hooks.execute(this.hooks.HOOK.OFFLINE_REQUEST_REJECTED, request, failure);
    return this.failed.count(queue, row, request, failure);
  }

  /**
   * A gateway has no answer for it, or cuts it off because it is too large: that looks like a lost connection. It must
   * neither hold up all others for ever nor lock its user out, whose login waits for the queue.
   */
  private async isAloneUnanswered(queue: UserQueue, row: QueuedRow, failure: HTTPReject): Promise<boolean> {
    if (GATEWAY_ERRORS.includes(failure.status!)) return true;
    if (!failure.connectionFailed || failure.interrupted || !row.letsOthersPass || !navigator.onLine) return false;
    return this.areOthersAnswered(queue);
  }

  /**
   * With a web page in place of the answer others may get through, or nobody does: in a hotel's network, or while the
   * server is being mended. That must not cost each request a pause of hours.
   */
  private async isCutOff(queue: UserQueue, row: QueuedRow, failure: HTTPReject): Promise<boolean> {
    if (!failure.connectionFailed || !failure.interrupted) return !!failure.connectionFailed;
    return row.letsOthersPass && !(await this.areOthersAnswered(queue));
  }

  private async areOthersAnswered(queue: UserQueue): Promise<boolean> {
    try {
      queue.check();
      await queue.untilClosed((closed) =>
        service(SESSION_CHECK).checkUserSession(Promise.race([closed, this.time.delay(CHECK_LIMIT_MS)])),
      );
      return true;
    } catch {
      return false;
    }
  }

  /**
   * A sign of life that is held back has lost its meaning. Of anything else the user has to know: an upload that was
   * given up, or a request whose address lacks a value, which is in the log already.
   */
  private async onNothingSent(queue: UserQueue, row: QueuedRow, request: HTTPRequest, reply: unknown): Promise<void> {
    const isSuspended = !!(reply as { suspended?: boolean } | undefined)?.suspended;
    if (!isSuspended)
      await this.givenUp.report(queue.user, request, reply === undefined ? 'Upload given up' : undefined);
    queue.forget(row.reqId);
    await queue.rows.settle(row);
  }

  /** The server has done its work: a fault here must not send the request again. */
  private map({ options }: HTTPRequest, reply: Envelope): unknown {
    const mapper = options?.responseMapper;
    try {
      return mapper?.map ? mapper.map(reply) : reply;
    } catch (error) {
      this.log.error('Reply not understood', error);
      return undefined;
    }
  }
}

/** The server understood the request and will never take it. */
function isRefusal({ status = 200, internalError, urlNotFound, interrupted }: HTTPReject): boolean {
  return status >= 200 && status < 300 && !internalError && !urlNotFound && !interrupted;
}
