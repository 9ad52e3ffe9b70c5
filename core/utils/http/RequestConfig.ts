import type { HTTPMethod } from 'core/utils/http/HTTPRequest';
import type { RequestOptions } from 'core/utils/http/HTTPReqOptions';
import type { ReplyHeaders } from 'core/utils/http/ReplyHeaders';
import type { RequestBody } from 'core/utils/http/RequestBody';

/** One try of a request on its way out. Requests without `$reqId` are not the app's own and stay as they are. */
export interface RequestConfig extends RequestOptions {
  method: HTTPMethod;
  url: string;
  headers: Record<string, string>;
  data?: RequestBody;
  /** The login it was made in. */
  login?: number;
  signal?: AbortSignal;
  timedOut?: boolean;
}

export interface RawReply {
  /** Parsed JSON, or text when it is none; nothing for an empty body. */
  data?: unknown;
  /** -1 when no reply arrived: no network, time-out, cancelled. */
  status: number;
  headers?: ReplyHeaders;
  config: RequestConfig;
}
