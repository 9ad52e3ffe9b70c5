/*
 * Lets a developer answer a request on the phone or send it to another server. A mocked call runs
 * through the same `HTTPInterceptor` steps as a real one, so hooks, refusals and flags behave
 * alike, and its outcome is noted in `mock.calls`.
 */
import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { randomString } from 'core/utils/helpers/texts';
import { HTTPInterceptor } from 'core/utils/http/HTTPInterceptor';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPMethod, HTTPRequest } from 'core/utils/http/HTTPRequest';
import { RequestCall } from 'core/utils/http/RequestCall';
import type { RawReply, RequestConfig } from 'core/utils/http/RequestConfig';
import { optionalService } from 'core/utils/service';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';
import { DEBUG_HTTP, MockedRequest } from 'core/utils/tokens/DEBUG_HTTP';

/** The developer's ways to answer requests without the server, or by another one. */
@Injectable({ providedIn: 'root' })
export class MockedReplies {
  private readonly config = inject(Config);
  private readonly interceptor = inject(HTTPInterceptor);

  find({ url, method }: { url: string; method: HTTPMethod }): MockedRequest | undefined {
    const table = optionalService(DEBUG_HTTP);
    return this.config.stage.debug && table?.mocks.length ? table.getMock(url, method) : undefined;
  }

  /** The same address at the server that a developer has chosen. */
  redirect(url: string): string {
    const { url: replacement, urlFilter } = optionalService(DEBUG_HTTP) ?? {};
    const { api } = this.config.stage;
    // Without a `urlFilter` every address is redirected, otherwise only those that contain it.
    // `OwnServer` also owns the replacement, so the token goes along.
    if (!replacement || !api || (urlFilter && !url.includes(urlFilter))) return url;
    return url.replaceAll(api, replacement);
  }

  async answer(mock: MockedRequest, config: RequestConfig): Promise<unknown> {
    // Made before `request()` adds the timer and the signal to the config.
    const options = new HTTPReqOptions(config);
    const sent = serialisableCopy(this.interceptor.request(config));
    const canned = mock.response ?? mock.reject!;
    const made: object = typeof canned === 'function' ? (canned(sent.data) as object) : serialisableCopy(canned);
    // Any header asked for has a random value, so `Authorization` yields a token that `response()`
    // handles like a real one.
    const headers = (() => randomString()) as unknown as RawReply['headers'];
    // The canned members come last and win: `{ status: 503 }` replaces the 200. The original
    // config goes in, because it holds the timer to be cleared.
    const reply: RawReply = { status: 200, headers, config, ...made };

    let outcome: unknown;
    try {
      outcome = mock.reject ? this.interceptor.responseError(reply) : this.interceptor.response(reply);
      return await Promise.resolve(outcome);
    } catch (failure) {
      outcome = failure;
      throw failure;
    } finally {
      // Runs for success and failure alike, before the caller gets the outcome.
      const request = new HTTPRequest({ ...sent, options });
      mock.calls.push(new RequestCall({ request, response: serialisableCopy(outcome) }));
    }
  }
}
