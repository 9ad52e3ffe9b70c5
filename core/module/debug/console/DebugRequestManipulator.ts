import { Injectable, inject } from '@angular/core';
import { RequestMock } from 'core/module/debug/console/RequestMock';
import { Config } from 'core/utils/config/Config';
import { IsNilException } from 'core/utils/errors/$error';
import type { RequestCall } from 'core/utils/http/RequestCall';
import type { CannedReply, DebugHTTP } from 'core/utils/tokens/DEBUG_HTTP';

type MockOptions = Partial<Pick<RequestMock, 'method' | 'response' | 'reject'>>;

/**
 * `$debug.http`: replies without a server. A later reload knows nothing of them.
 *
 *     $debug.http.mock('zones', { response: { data: { status: 100, result: [] } } })
 *     $debug.http.mock('incident/**', { method: 'POST', reject: { status: -1 } })
 */
@Injectable({ providedIn: 'root' })
export class DebugRequestManipulator implements DebugHTTP {
  mocks: RequestMock[] = [];
  url?: string;
  urlFilter?: string;
  private readonly config = inject(Config);

  /** Takes the place of an earlier one for the same requests. Gives the list that fills as they are answered. */
  mock(url: string, options: MockOptions): RequestCall[] {
    if (!options) throw new IsNilException('mock(url, { method, response, reject })');
    const { method, response, reject } = options;
    const added = new RequestMock({ url, method, response, reject });
    const isReplaced = (mock: RequestMock) => mock.url === added.url && mock.method === added.method;
    this.mocks = [...this.mocks.filter((mock) => !isReplaced(mock)), added];
    return added.calls;
  }

  getMock(url: string, method?: string): RequestMock | undefined {
    const api = this.config.stage.api ?? '';
    const route = url.replace(/^\//, '');
    const address = route.startsWith('http') ? route : api + route;
    return this.mocks.find((mock) => {
      if (mock.method && mock.method !== method?.toUpperCase()) return false;
      return mock.isSegment ? address.includes(mock.url) : address === api + mock.url;
    });
  }

  /** The latest mock fails from now on. */
  reject(value: CannedReply): void {
    const latest = this.mocks.at(-1);
    if (latest) Object.assign(latest, { response: undefined, reject: value });
  }

  mockClearAll(): void {
    this.mocks = [];
  }
}
