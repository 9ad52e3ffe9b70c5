/*
 * Joins a request and its reply into a single console line. `remember` keeps the request's data
 * under its URL until `show` gets the reply for the same URL, logs both and drops the entry. Data
 * passes through `withoutSecrets` on both ways in.
 */
import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { isEnvelope } from 'core/utils/http/Envelope';
import type { HTTPReject } from 'core/utils/http/HTTPReject';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Log } from 'core/utils/log/Log';
import { withoutSecrets } from 'core/utils/sync/withoutSecrets';

const SHORT_METHODS: Readonly<Record<string, string>> = { POST: 'PST', DELETE: 'DEL' };

/** Shows developers each request together with its reply. */
@Injectable({ providedIn: 'root' })
export class RequestConsole {
  private readonly config = inject(Config);
  private readonly log = inject(Log);
  /**
   * Keyed by URL, so there is one waiting request per address and a later one replaces it.
   */
  private readonly pending = new Map<string, unknown>();

  remember({ url, data }: HTTPRequest): void {
    if (url) this.pending.set(url, withoutSecrets(data));
  }

  show({ request, data }: HTTPResponse | HTTPReject): void {
    const { url, method = '' } = request ?? {};
    if (!url || !this.pending.has(url) || url.includes('debug/')) return;
    // An envelope is reduced to its result; when that is null or undefined, the whole envelope is
    // shown, so that its other fields can be read.
    const response = withoutSecrets(isEnvelope(data) ? (data.result ?? data) : data);
    const route = url.replace(this.config.stage.api ?? '', '');
    this.log.info(`${SHORT_METHODS[method] ?? method} /${route}`, { request: this.pending.get(url), response });
    this.pending.delete(url);
  }
}
