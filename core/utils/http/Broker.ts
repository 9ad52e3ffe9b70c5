import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Http } from 'core/utils/http/Http';
import { resultOf } from 'core/utils/http/resultOf';
import { RouteParameters, UrlBuilder } from 'core/utils/http/UrlBuilder';
import { service } from 'core/utils/service';

export interface BrokerCall {
  /** The values for the `{name}` places of the route. */
  ids?: RouteParameters;
  /** Sent as JSON. */
  data?: object;
  /** Aborts the request once it resolves. */
  canceller?: PromiseLike<unknown>;
}

/** Base of the classes that talk to the routes of one feature. Its calls go out at once. */
export abstract class Broker {
  /** Gives the `result` of the reply, or the whole reply when there is none. A hotel's web page is a failure. */
  protected async httpGet<T>(route: string, { ids, canceller }: BrokerCall = {}): Promise<T> {
    const reply = await service(Http).get<T>(urlOf(route, ids), { canceller });
    const result = reply.data && resultOf(reply);
    return result ?? (reply as T);
  }

  protected httpPost<T>(route: string, { ids, data, canceller }: BrokerCall = {}): Promise<HTTPResponse<T>> {
    return service(Http).post<T>(urlOf(route, ids), data, { canceller });
  }

  protected httpPut<T>(route: string, { ids, data, canceller }: BrokerCall = {}): Promise<HTTPResponse<T>> {
    return service(Http).put<T>(urlOf(route, ids), data, { canceller });
  }

  protected httpDelete<T>(route: string, { ids, canceller }: BrokerCall = {}): Promise<HTTPResponse<T>> {
    return service(Http).delete<T>(urlOf(route, ids), { canceller });
  }
}

function urlOf(route: string, ids?: RouteParameters): string {
  return service(UrlBuilder).get(route, ids);
}
