import { isEnvelope } from 'core/utils/http/Envelope';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';

/**
 * The record in a reply. The login page of a hotel's network also comes with a good status; for whoever needs the
 * server's answer that is a failed connection.
 */
export function resultOf<T>({ data, headers, options, request }: HTTPResponse<T>): T {
  if (isEnvelope(data)) return data.result;
  throw new HTTPReject({ data, headers, options, request, status: -1 });
}
