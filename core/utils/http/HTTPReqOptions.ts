import type { SteadyMoment } from 'core/utils/http/ageOf';
import { randomString } from 'core/utils/helpers/texts';
import { Model } from 'core/utils/model/Model';
import { Priority } from 'core/utils/Priority';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { ResponseMapper } from 'core/utils/sync/ResponseMapper';
import type { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** What the list of waiting requests shows: a translation key, and a name or text of the user's. */
export interface RequestDescription {
  type: string;
  details?: string;
}

/** What a caller may ask for: any of the options. */
export type RequestOptions = Partial<Omit<HTTPReqOptions, keyof Model | 'description'>> & {
  description?: Partial<RequestDescription> | null;
};

/** Whoever queues a request says what it belongs to, and how its user knows it: null is for what the app sends by itself. */
export type QueuedOptions = RequestOptions & {
  offline: true;
  matter: string | null;
  description: RequestDescription | null;
};

/** How one request is to be sent. Each series of tries needs an instance of its own: the tries are counted in it. */
export class HTTPReqOptions extends Model {
  $reqId = randomString();
  /** Goes to the offline queue, and reaches the server when there is a connection. */
  offline?: boolean;
  priority: number = Priority.MEDIUM;
  /** Attach the position to a queued request. */
  attachLocation?: boolean;
  /** Aborts the request once it resolves. */
  canceller?: PromiseLike<unknown>;
  /** The older name of `canceller`; it wins. */
  timeout?: PromiseLike<unknown>;
  timeoutTime?: number;
  timeoutTimer?: ReturnType<typeof setTimeout>;
  /** How often a request that is sent at once is tried. */
  attempts?: number;
  attemptCount?: number;
  description: Partial<RequestDescription> = { type: undefined, details: undefined };
  /** What is kept of the reply to a queued request, for its caller and for the requests that wait for it. */
  responseMapper?: ResponseMapper | null;
  /** Makes a queued request wait for the reply to an earlier one. */
  ticketLineSpot?: TicketLineSpot | null;
  /**
   * What a queued request belongs to (`matter()` makes the name), or null. The steps of one matter reach the server in
   * their order, also when one of them has to wait.
   */
  matter?: string | null;
  /** In the queue it is tried again every five seconds, and never given up after failures. */
  isInsistent?: boolean;
  isPoll?: boolean;
  /** The app sends it by itself: no sign of a user at work. */
  isAutomated?: boolean;
  isFeedback?: boolean;
  isNotification?: boolean;
  isNotificationPing?: boolean;
  /** Means nothing to a later login. */
  isSessionBound?: boolean;
  /** Of all queued requests with one marker only the newest stays. */
  uniqueMarker?: string;
  /** Takes the outcome of a queued request. */
  onSync?: (data: unknown, firstTryTimestamp?: number) => void;
  failCount?: number;
  canceled?: boolean;
  /** The moment that the request stands for, in ms since 1970: a scan, a fix, by default the first try. */
  firstTryTimestamp?: number;
  /** The same moment, for a queued request that outlasts a change of the phone's clock. */
  steadyFirstTry?: SteadyMoment;
  /** The queue keeps it back until then, in ms since 1970: its position is still to come. */
  heldUntil?: number;
  uploadLocale?: string;
  fileName?: string;
  mimeType?: string;
  fileKey?: string;

  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.HTTPReqOptions);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.description ??= {};
  }
}
