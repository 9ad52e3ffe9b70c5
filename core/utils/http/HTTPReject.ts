import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { ReplyHeaders } from 'core/utils/http/ReplyHeaders';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A request that failed. Its flags tell what to do about it; without a flag the server has refused it. */
export class HTTPReject extends Model {
  timestamp!: string;
  /** The body of the reply, if there was one. */
  data?: unknown;
  options?: HTTPReqOptions;
  request?: HTTPRequest;
  /** -1 when no reply arrived. */
  status?: number;
  /** What the server said: one of `HTTPResponseCode.ERROR`, or another text. */
  stack?: string;
  headers?: ReplyHeaders;
  timedOut?: boolean;
  connectionFailed?: boolean;
  maintenance?: boolean;
  internalError?: boolean;
  urlNotFound?: boolean;
  /** Cut off, or answered by somebody on the way: with `connectionFailed` by a gateway or a hotel's web page. */
  interrupted?: boolean;
  sessionExpired?: boolean;

  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.HTTPReject);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    if (this.status === -1 || this.status === 502 || this.status === 503 || this.status === 504) {
      this.connectionFailed = true;
    } else if (this.status === 300) {
      this.maintenance = true;
    } else if (this.status === 404) {
      this.urlNotFound = true;
    }
  }
}
