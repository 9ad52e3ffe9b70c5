import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { isBlocked, isDelayed } from 'core/utils/http/retrySchedule';
import { modelClass } from 'core/utils/model/modelRegistry';
import { Priority } from 'core/utils/Priority';
import { SerializerMappingInverted } from 'core/utils/storage/SerializerMapping';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';

/** Whatever takes longer has been forgotten by the phone, and is sent again. Not so a file: its transfer has limits. */
const LONGEST_SENDING_MS = 15 * 60_000;

/** A server that is being restarted is back after a few passes. */
const PATIENT_PASSES = 3;
const FIRST_ASIDE_MS = 20_000;
const LONGEST_ASIDE_MS = 5 * 60_000;
/** A position is found, or given up, long before. But a guard who walks out past beacons makes new scans all the time. */
const LOGOUT_PATIENCE_MS = 60_000;
/** Whatever fails more often fails for a reason of its own, and the next steps of its matter go on without it. */
const FAILURES_HOLDING_OTHERS = 3;

/**
 * What the queue knows of a stored request without reading it: enough to count it, and to tell whose turn it is. The
 * body, which may be a picture, stays in the database.
 */
export class QueuedRow {
  readonly hash: string;
  readonly timestamp: string;
  readonly url: string;
  readonly priority: number;
  readonly reqId?: string;
  readonly marker?: string;
  /** What it belongs to: a walk, a key, the work time. */
  readonly matter?: string;
  readonly isPing: boolean;
  readonly description?: HTTPReqOptions['description'];
  readonly isUpload: boolean;
  readonly isSessionBound: boolean;
  /** A logout: the server takes nothing that comes after it. A sign of life is bound to the session, too. */
  readonly endsSession: boolean;
  readonly hasMapper: boolean;
  /** Its place in line, if it has one; the placeholder and the request made from it share it. */
  readonly spot?: string;
  /** A placeholder: it waits for the reply to this request. */
  readonly waitsFor?: { reqId?: string };
  /** Written by a version of the app that knew more kinds of records: it waits until they are known again. */
  readonly isUnknown: boolean;

  options: { failCount?: number; firstTryTimestamp?: number; heldUntil?: number; isInsistent?: boolean } = {};
  lastTry?: string;
  resyncOnce?: boolean;
  /** The whole request, when it is urgent: it goes out also when the database does not answer. */
  atHand?: StoredRequest;
  /** By the clock of `performance`. */
  sendingSince?: number;
  /** Done; only the database does not know yet. */
  isSettled = false;
  private readonly knownSince = performance.now();
  private unanswered = 0;
  private asideUntil = 0;

  constructor(request: StoredRequest) {
    const { options } = request;
    const spot = options?.ticketLineSpot;
    this.hash = request.$s.h;
    this.timestamp = request.timestamp;
    this.url = request.url ?? '';
    this.priority = options?.priority ?? Priority.MEDIUM;
    this.reqId = options?.$reqId;
    this.marker = options?.uniqueMarker ?? undefined;
    this.matter = options?.matter ?? undefined;
    this.isPing = !!options?.isNotificationPing;
    this.description = options?.description ?? undefined;
    this.isUpload = !!request.data?.file;
    this.isSessionBound = !!options?.isSessionBound;
    this.endsSession = this.isSessionBound && this.priority < Priority.HIGH;
    this.hasMapper = !!options?.responseMapper;
    this.spot = spot?.$s.h;
    if (spot && !spot.resolved) this.waitsFor = { reqId: spot.ticket?.$reqId };
    this.isUnknown = [options?.responseMapper, spot].some((model) => !!model && !isKnown(model.$s.n));
    this.update(request);
  }

  update(request: StoredRequest): void {
    const { options, lastTry, resyncOnce } = request;
    if (this.isUrgent) this.atHand = request;
    this.options = {
      failCount: options?.failCount ?? undefined,
      firstTryTimestamp: options?.firstTryTimestamp ?? undefined,
      heldUntil: options?.heldUntil ?? undefined,
      isInsistent: options?.isInsistent ?? undefined,
    };
    this.lastTry = lastTry ?? undefined;
    this.resyncOnce = resyncOnce ?? undefined;
  }

  /** The user knows of it; what has no name the app sends by itself. */
  get isNamed(): boolean {
    return !!this.description?.type;
  }

  /** A life may hang on it: an alarm, or a sign of life that keeps the server from raising one. */
  get isUrgent(): boolean {
    return this.priority >= Priority.HIGH;
  }

  /** Feedback and its log: nobody waits for them at his logout. */
  get isUnimportant(): boolean {
    return this.priority < Priority.LOW;
  }

  /** What can be told of the request when the database cannot read it. */
  get outline(): StoredRequest {
    const { hash, timestamp, url, lastTry, resyncOnce, description } = this;
    const options = new HTTPReqOptions({ ...this.options, description, $reqId: this.reqId });
    const request = new HTTPRequest({ timestamp, url, lastTry, resyncOnce, options, data: undefined });
    request.$s.h = hash;
    return request;
  }

  /** Not to be waited for: it failed lately, is done, or cannot be understood. */
  isResting(): boolean {
    return this.isSettled || this.isUnknown || this.isAside() || isBlocked(this);
  }

  /**
   * What comes later in the same matter waits for it, or a stop would arrive before its start. One that has failed is
   * awaited until it is tried again: its pause may end while the pass that has met it goes on.
   */
  isAwaitedByOthers(): boolean {
    if (this.isSettled || this.isUnknown) return false;
    const { failCount = 0 } = this.options;
    const hasFailed = failCount > 0 && failCount <= FAILURES_HOLDING_OTHERS;
    return this.isSending() || isDelayed(this) || !!this.asideUntil || hasFailed;
  }

  /** Never what a life may hang on, nor what ends the session. */
  get letsOthersPass(): boolean {
    return !this.isUrgent && !this.isSessionBound;
  }

  /**
   * To be called when it alone gets no answer. After a few passes, or one long wait, it lets the others go first, longer
   * each time.
   */
  stepAside(hasTimedOut = false): boolean {
    this.unanswered = hasTimedOut ? Math.max(this.unanswered + 1, PATIENT_PASSES) : this.unanswered + 1;
    const times = this.unanswered - PATIENT_PASSES;
    if (times < 0 || !this.letsOthersPass) return false;
    this.asideUntil = performance.now() + Math.min(FIRST_ASIDE_MS * 2 ** times, LONGEST_ASIDE_MS);
    return true;
  }

  comeBack(): void {
    this.asideUntil = 0;
  }

  isReady(): boolean {
    return !this.isSending() && !this.isResting() && !isDelayed(this);
  }

  /** It waits for its moment or its position, and for nothing else. */
  isHeld(): boolean {
    return isDelayed(this) && !this.isResting();
  }

  /** Whether a logout still waits for those that are held. */
  isPatient(): boolean {
    return performance.now() - this.knownSince < LOGOUT_PATIENCE_MS;
  }

  isAside(): boolean {
    return performance.now() < this.asideUntil;
  }

  /** On its way: no other pass may send it as well. */
  isSending(): boolean {
    if (this.sendingSince === undefined) return false;
    return this.isUpload || performance.now() - this.sendingSince < LONGEST_SENDING_MS;
  }
}

function isKnown(typeId: number): boolean {
  return !!modelClass(SerializerMappingInverted[typeId] ?? String(typeId));
}
