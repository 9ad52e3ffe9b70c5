import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { HTTPInterceptor } from 'core/utils/http/HTTPInterceptor';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPReqOptions, RequestOptions } from 'core/utils/http/HTTPReqOptions';
import type { HTTPMethod } from 'core/utils/http/HTTPRequest';
import { MockedReplies } from 'core/utils/http/MockedReplies';
import { OfflineRequests } from 'core/utils/http/OfflineRequests';
import type { RequestBody } from 'core/utils/http/RequestBody';
import type { RequestConfig } from 'core/utils/http/RequestConfig';
import { SuspendedNotifications } from 'core/utils/http/SuspendedNotifications';
import { transmit } from 'core/utils/http/transmit';
import { urlNotComplete } from 'core/utils/http/urlNotComplete';
import { service } from 'core/utils/service';
import { RequestRescueWorker } from 'core/utils/sync/RequestRescueWorker';
import { Time } from 'core/utils/time/Time';
import { FILE_UPLOAD } from 'core/utils/tokens/FILE_UPLOAD';

const NEXT_TRY_AFTER_MS = 500;

export interface Call {
  method: HTTPMethod;
  url: string;
  data?: RequestBody;
  options?: RequestOptions;
}

/** A call with options of its own, in the login it was made in. */
interface OwnCall extends Call {
  options: HTTPReqOptions;
  login: number;
}

/** Decides what becomes of a request: it waits in the queue, is an upload, goes out at once, or not at all. */
@Injectable({ providedIn: 'root' })
export class HTTPDecorator {
  private readonly config = inject(Config);
  private readonly interceptor = inject(HTTPInterceptor);
  private readonly login = inject(CurrentLogin);
  private readonly mocks = inject(MockedReplies);
  private readonly suspended = inject(SuspendedNotifications);
  private readonly time = inject(Time);

  async dispatch(given: Call): Promise<unknown> {
    // The app's own files are no business of the server.
    if (!/^https?:\/\//.test(given.url)) return this.transmit({ ...given, headers: {} });

    const call = { ...given, options: new HTTPReqOptions({ ...given.options }), login: this.login.id };
    if (call.options.offline) return service(OfflineRequests).add(call);

    if (urlNotComplete(call.url)) {
      void service(RequestRescueWorker).logPayload('Invalid uri', { url: call.url, data: given.data ?? given.options });
      return { data: {} };
    }
    const url = this.mocks.redirect(call.url);
    if (call.data?.file && !this.mocks.find(call)) return service(FILE_UPLOAD).uploadFile(url, call.data, call.options);
    if (this.suspended.includes(call.options)) return { suspended: true };
    return this.send(call, () => {
      const mock = this.mocks.find(call); // a developer may change his answers between two tries
      const config = configOf({ ...call, url });
      return mock ? this.mocks.answer(mock, config) : this.transmit(config);
    });
  }

  /** Tries as often as the caller asked for, with more patience each time. */
  private async send(call: OwnCall, attempt: () => Promise<unknown>): Promise<unknown> {
    const { options } = call;
    // Also a later try stands for the moment when the user did it.
    options.firstTryTimestamp ??= Date.now();
    for (;;) {
      if (options.attempts) {
        options.attemptCount = (options.attemptCount ?? 0) + 1;
        options.timeoutTime = this.config.stage.httpTieredTimeout[options.attemptCount - 1];
      }
      try {
        return await attempt();
      } catch (failure) {
        if (!isWorthAnotherTry(failure, options)) throw failure;
        await this.time.delay(NEXT_TRY_AFTER_MS);
        // What one user began does not go on under the name of the next.
        if (call.login !== this.login.id) throw failure;
      }
    }
  }

  private async transmit(config: RequestConfig): Promise<unknown> {
    const reply = await transmit(this.interceptor.request(config));
    const isSuccess = reply.status >= 200 && reply.status < 300;
    return isSuccess ? this.interceptor.response(reply) : this.interceptor.responseError(reply);
  }
}

/** Each try has a configuration of its own, with the members of the options in it. */
function configOf({ method, url, data, options, login }: OwnCall): RequestConfig {
  const { $s: _identity, ...members } = options;
  return { ...members, method, url, data, login, headers: {} };
}

function isWorthAnotherTry(failure: unknown, { attempts, attemptCount }: HTTPReqOptions): boolean {
  if (!(failure instanceof HTTPReject) || failure.options?.canceled) return false;
  const isPassing = failure.internalError || failure.connectionFailed || failure.maintenance;
  return !!isPassing && !!attempts && (attemptCount ?? 0) < attempts;
}
