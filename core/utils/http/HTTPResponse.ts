import type { Envelope } from 'core/utils/http/Envelope';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { ReplyHeaders } from 'core/utils/http/ReplyHeaders';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A reply of the server that is no refusal. `T` is the record under `result`. */
export class HTTPResponse<T = unknown> extends Model {
  timestamp!: string;
  length?: number;
  data!: Envelope<T>;
  options?: HTTPReqOptions;
  request?: HTTPRequest;
  status?: number;
  headers?: ReplyHeaders;

  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.HTTPResponse);
    this.construct(parameters, serialized);
  }
}
