import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Http } from 'core/utils/http/Http';
import type { QueuedOptions, RequestOptions } from 'core/utils/http/HTTPReqOptions';
import { resultOf } from 'core/utils/http/resultOf';
import { RouteParameters, UrlBuilder } from 'core/utils/http/UrlBuilder';
import { service } from 'core/utils/service';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** How a route is called; everything beside `ids` and `data` are options of the request. */
export interface BrokerCall extends RequestOptions {
  /** The values for the `{name}` places of the route. */
  ids?: RouteParameters;
  /** Sent as JSON. */
  data?: object;
}

type QueuedCall = BrokerCall & QueuedOptions;

type DirectCall = BrokerCall & { offline?: false };

/**
 * Base of the classes that talk to the routes of one feature. A call goes out at once, or with `offline` into the queue:
 * then it gives a ticket.
 */
export abstract class Broker {
  /** Gives the `result` of the reply, or the whole reply when it has none. A hotel's web page is a failure. */
  protected async httpGet<T>(route: string, { ids, data: _, ...options }: BrokerCall = {}): Promise<T> {
    const reply = await service(Http).get<T>(urlOf(route, ids), options);
    if (!reply.data) return reply as T;
    const result = resultOf(reply);
    // Null is an answer too: nobody works right now.
    return result === undefined ? (reply as T) : result;
  }

  protected httpPost<T>(route: string, call: QueuedCall): Promise<RequestTicket<T>>;
  protected httpPost<T>(route: string, call?: DirectCall): Promise<HTTPResponse<T>>;
  protected httpPost(route: string, { ids, data, ...options }: BrokerCall = {}): Promise<unknown> {
    return service(Http).post(urlOf(route, ids), data, options as DirectCall);
  }

  protected httpPut<T>(route: string, call: QueuedCall): Promise<RequestTicket<T>>;
  protected httpPut<T>(route: string, call?: DirectCall): Promise<HTTPResponse<T>>;
  protected httpPut(route: string, { ids, data, ...options }: BrokerCall = {}): Promise<unknown> {
    return service(Http).put(urlOf(route, ids), data, options as DirectCall);
  }

  protected httpDelete<T>(route: string, call: QueuedCall): Promise<RequestTicket<T>>;
  protected httpDelete<T>(route: string, call?: DirectCall): Promise<HTTPResponse<T>>;
  protected httpDelete(route: string, { ids, data: _, ...options }: BrokerCall = {}): Promise<unknown> {
    return service(Http).delete(urlOf(route, ids), options as DirectCall);
  }
}

function urlOf(route: string, ids?: RouteParameters): string {
  return service(UrlBuilder).get(route, ids);
}
