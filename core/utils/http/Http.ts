import { Injectable, inject } from '@angular/core';
import { HTTPDecorator } from 'core/utils/http/HTTPDecorator';
import type { QueuedOptions, RequestOptions } from 'core/utils/http/HTTPReqOptions';
import type { HTTPMethod } from 'core/utils/http/HTTPRequest';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import type { RequestBody } from 'core/utils/http/RequestBody';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type DirectOptions = RequestOptions & { offline?: false };

/**
 * The road of every request. It resolves with the reply and rejects with an `HTTPReject`; with the option `offline` it
 * resolves with a ticket as soon as the request is safe on the phone.
 *
 * `T` is the record under `result` of the reply, or what the request's mapper keeps of it.
 */
@Injectable({ providedIn: 'root' })
export class Http {
  private readonly decorator = inject(HTTPDecorator);

  get<T = unknown>(url: string, options?: RequestOptions): Promise<HTTPResponse<T>> {
    return this.send('GET', url, undefined, options);
  }

  post<T = unknown>(url: string, data: object | undefined, options: QueuedOptions): Promise<RequestTicket<T>>;
  post<T = unknown>(url: string, data?: object, options?: DirectOptions): Promise<HTTPResponse<T>>;
  post(url: string, data?: object, options?: RequestOptions): Promise<unknown> {
    return this.send('POST', url, data, options);
  }

  put<T = unknown>(url: string, data: object | undefined, options: QueuedOptions): Promise<RequestTicket<T>>;
  put<T = unknown>(url: string, data?: object, options?: DirectOptions): Promise<HTTPResponse<T>>;
  put(url: string, data?: object, options?: RequestOptions): Promise<unknown> {
    return this.send('PUT', url, data, options);
  }

  delete<T = unknown>(url: string, options: QueuedOptions): Promise<RequestTicket<T>>;
  delete<T = unknown>(url: string, options?: DirectOptions): Promise<HTTPResponse<T>>;
  delete(url: string, options?: RequestOptions): Promise<unknown> {
    return this.send('DELETE', url, undefined, options);
  }

  private send<R>(method: HTTPMethod, url: string, data?: object, options?: RequestOptions): Promise<R> {
    return this.decorator.dispatch({ method, url, data: data as RequestBody | undefined, options }) as Promise<R>;
  }
}
