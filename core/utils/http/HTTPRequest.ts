import { steadyMoment } from 'core/utils/http/ageOf';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { RequestBody } from 'core/utils/http/RequestBody';
import { isAhead, isBlocked, isDelayed, isExhausted } from 'core/utils/http/retrySchedule';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

export type HTTPMethod = 'GET' | 'POST' | 'PUT' | 'DELETE';

/** A request, sent or waiting in the queue. */
export class HTTPRequest extends Model {
  timestamp!: string;
  method?: HTTPMethod;
  url?: string;
  options?: HTTPReqOptions;
  /** The user asked for another try: the next one ignores the pause, and its failure does not count. */
  resyncOnce?: boolean;
  /** On its way to the server. */
  synchronizing?: boolean;
  lastTry?: string;
  data?: RequestBody = { timeOffset: undefined };

  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.HTTPRequest);
    this.construct(parameters, serialized);
  }

  isValid(): boolean {
    return !!this.options && !!this.method && !!this.url && !isExhausted(this);
  }

  isDelayed(): boolean {
    return isDelayed(this);
  }

  isBlocked(): boolean {
    return isBlocked(this);
  }

  /** Fixes the moment that the request stands for, when it enters the queue. */
  updateTimeStamp(): void {
    const options = this.options!;
    const before = options.firstTryTimestamp;
    options.firstTryTimestamp ??= Date.now();
    const { timestamp, steadyTimestamp } = (!isAhead(options.firstTryTimestamp) && options.ticketLineSpot) || {};
    if (timestamp) options.firstTryTimestamp = Date.parse(timestamp);
    if (options.steadyFirstTry && options.firstTryTimestamp === before) return;
    const isCounted = steadyTimestamp?.origin === performance.timeOrigin; // not since an earlier start of the app
    options.steadyFirstTry = isCounted ? steadyTimestamp : steadyMoment(options.firstTryTimestamp);
  }
}
