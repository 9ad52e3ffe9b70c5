import { HTTPReject } from 'core/utils/http/HTTPReject';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';

/** The record in a reply. Where nothing could be sent there is none: that is a failed connection. */
export function resultOf<T>({ data, headers, options, request }: HTTPResponse<T>): T {
  if (typeof data === 'object' && data) return data.result;
  throw new HTTPReject({ data, headers, options, request, status: -1 });
}
