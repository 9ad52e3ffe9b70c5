import type { RequestCall } from 'core/utils/http/RequestCall';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { CannedReply, MockedRequest } from 'core/utils/tokens/DEBUG_HTTP';

/** A reply that a developer gets in place of the server's. */
export class RequestMock extends Model implements MockedRequest {
  /** A route of the API, or with `isSegment` any part of an address. */
  url = '';
  isSegment = false;
  /** Every method without one. */
  method?: string;
  response?: CannedReply;
  /** Makes the request fail. */
  reject?: CannedReply;
  /** What was answered, oldest first. */
  calls: RequestCall[] = [];

  constructor(parameters?: Partial<RequestMock>, serialized?: boolean) {
    super(SerializerMapping.RequestMock);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.isSegment = this.url.includes('**');
    this.url = this.url.replace(/^\//, '').replaceAll('**', '');
    this.method = this.method?.toUpperCase();
  }
}
