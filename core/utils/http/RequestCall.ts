import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What a developer sees of a request that was answered on the phone. */
export class RequestCall extends Model {
  request?: HTTPRequest;
  /** An `HTTPResponse` or `HTTPReject`. */
  response?: unknown;

  constructor(parameters?: Partial<RequestCall>, serialized?: boolean) {
    super(SerializerMapping.RequestCall);
    this.construct(parameters, serialized);
  }
}
