/*
 * Each try passes through here twice: `request()` fills the config in place and starts its timer,
 * and `response()` or `responseError()` turns the raw reply into a result or a thrown failure. The
 * config ties the two ends together, since it carries the timer, the login and the flags
 * `timedOut` and `canceled`. A config without `$reqId` passes untouched, and its failure is thrown
 * as the bare `RawReply`, not as an `HTTPReject`. HTTPDecorator reads the flags of the rejection
 * to decide about another try.
 */
import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { ageOf } from 'core/utils/http/ageOf';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { isEnvelope, refusalIn } from 'core/utils/http/Envelope';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { HTTPResponseCode } from 'core/utils/http/HTTPResponseCode';
import { OwnServer } from 'core/utils/http/OwnServer';
import type { RawReply, RequestConfig } from 'core/utils/http/RequestConfig';
import { SessionExpiry } from 'core/utils/http/SessionExpiry';
import { isPromise } from 'core/utils/helpers/promises';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';

const { BASE, ERROR } = HTTPResponseCode;
const LONGEST_TIMEOUT_MS = 500_000;

/** Prepares each of the app's own requests, and tells from the reply what has become of it. */
@Injectable({ providedIn: 'root' })
export class HTTPInterceptor {
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly token = inject(TokenSessionStorage);
  private readonly login = inject(CurrentLogin);
  private readonly server = inject(OwnServer);
  private readonly expiry = inject(SessionExpiry);

  request(config: RequestConfig): RequestConfig {
    if (!config.$reqId) return config;
    config.headers['Content-Type'] = 'application/json';
    config.firstTryTimestamp ??= Date.now();
    // A new body object, because all tries of a call share the caller's `data` and `timeOffset`
    // has to be worked out afresh for each.
    config.data = { ...config.data, timeOffset: ageOf(config) };
    const token = this.server.owns(config.url) && this.token.getToken();
    if (token) config.headers['Authorization'] = token;
    this.limit(config);

    this.hooks.execute(this.hooks.HOOK.RAW_REQUEST, config);
    this.hooks.execute(this.hooks.HOOK.REQUEST, requestOf(config));
    return config;
  }

  /** For replies with a status of 200 to 299. Throws the rejection. */
  response(raw: RawReply): HTTPResponse | RawReply {
    const { config, data, headers } = raw;
    if (!config.$reqId) return raw;
    // A login page sent with status 200 gives text, so `connectionFailed` is set and HTTPDecorator
    // may try again. An empty body gives only `interrupted`, which is not tried again.
    if (this.server.owns(config.url) && !isEnvelope(data)) {
      // Somebody on the way has answered, and the server knows nothing of it.
      return this.reject(raw, { interrupted: true, connectionFailed: !!data });
    }
    const response = new HTTPResponse({ ...replyOf(raw), length: lengthOf(raw) });
    clearTimeout(config.timeoutTimer);

    // A late reply to an earlier login must neither end the present session nor replace its token.
    const isCurrent = config.login === this.login.id;
    // Has to come before `refusalOf()`, which would throw the same reply without `sessionExpired`.
    // Listeners of API_ERROR get an `HTTPResponse` here, but an `HTTPReject` for other refusals.
    if (isEnvelope(data) && data.status === BASE.ERROR && data.error?.msg === ERROR.SESSION_EXPIRED) {
      if (isCurrent) this.expiry.handle();
      this.hooks.execute(this.hooks.HOOK.API_ERROR, response);
      throw new HTTPReject({ ...replyOf(raw), stack: ERROR.SESSION_EXPIRED, sessionExpired: true });
    }
    const refusal = this.refusalOf(raw);
    if (refusal) {
      this.hooks.execute(this.hooks.HOOK.API_ERROR, refusal);
      throw refusal;
    }

    const token = headers?.('Authorization');
    if (token && isCurrent && !config.isAutomated && this.server.owns(config.url)) {
      void this.token.setToken(token);
      this.hooks.execute(this.hooks.HOOK.TOKEN_REFRESH, token);
    }
    this.hooks.execute(this.hooks.HOOK.RESPONSE, response);
    return response;
  }

  /** For every other outcome. Always throws. */
  responseError(raw: RawReply): never {
    if (!raw.config.$reqId) throw raw;
    return this.reject(raw, { timedOut: raw.config.timedOut });
  }

  /**
   * For replies that did not come through as an answer of the server; refusals go to API_ERROR
   * instead. The timer is stopped here because `response()` may not have reached its own
   * `clearTimeout`.
   */
  private reject(raw: RawReply, flags: Partial<HTTPReject>): never {
    const reject = new HTTPReject({ ...replyOf(raw), ...flags });
    clearTimeout(raw.config.timeoutTimer);
    this.hooks.execute(this.hooks.HOOK.REQUEST_REJECTED, reject);
    throw reject;
  }

  /** Gives up after a time, or when the caller wants no answer any more. */
  private limit(config: RequestConfig): void {
    const abort = new AbortController();
    config.signal = abort.signal;
    const onTimeout = () => {
      // Set before the abort, so that the flag is there when the rejection is built from the
      // config.
      config.timedOut = true;
      abort.abort();
    };
    // With three tiers the fourth try finds `timeoutTime` undefined and falls back to the stage's
    // `httpTimeout`, then to 500 seconds. A zero falls through in the same way.
    const timeoutMs = config.timeoutTime || this.config.stage.httpTimeout || LONGEST_TIMEOUT_MS;
    config.timeoutTimer = setTimeout(onTimeout, timeoutMs);

    const canceller = config.timeout ?? config.canceller;
    if (!isPromise(canceller)) return;
    const cancel = () => (config.canceled = true);
    // Resolving marks the config and aborts; rejecting only marks it, and the request runs on.
    // Either way `canceled` keeps a failure from being tried again.
    canceller.then(() => {
      cancel();
      abort.abort();
    }, cancel);
  }

  private refusalOf(raw: RawReply): HTTPReject | undefined {
    const { data } = raw;
    const refusal = refusalIn(data);
    if (!refusal) return undefined;

    const text = refusal.msg;
    const reject = new HTTPReject({ ...replyOf(raw), stack: text ?? undefined });
    // These two texts set flags that allow another try; a refusal with any other text is final for
    // HTTPDecorator.
    if (text === ERROR.UNDER_MAINTENANCE) {
      reject.maintenance = true;
    } else if (text === ERROR.INTERNAL_ERROR) {
      reject.internalError = true;
      this.log.warn(`Internal Error: ${text}`);
    } else if (text) {
      this.log.warn(`HTTPInterceptor: ${text}`);
    } else {
      this.log.warn('HTTPInterceptor: Unknown error', data);
    }
    return reject;
  }
}

function requestOf(config: RequestConfig): HTTPRequest {
  return new HTTPRequest({ ...config, options: new HTTPReqOptions(config) });
}

function replyOf({ data, status, headers, config }: RawReply): Partial<HTTPReject> {
  return { data, status, headers, options: new HTTPReqOptions(config), request: requestOf(config) };
}

function lengthOf({ headers }: RawReply): number | undefined {
  // A missing header becomes NaN and then undefined, while "0" stays 0.
  const length = parseInt(headers?.('content-length') ?? '');
  return Number.isNaN(length) ? undefined : length;
}
