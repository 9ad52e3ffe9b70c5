import { Injectable, inject } from '@angular/core';
import { NotificationDAO } from 'core/module/notifications/NotificationDAO';
import { HookService } from 'core/utils/HookService';
import { steadyAgeOf } from 'core/utils/http/ageOf';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Log } from 'core/utils/log/Log';
import { FullAttention } from 'core/utils/screen/FullAttention';
import { Time } from 'core/utils/time/Time';

const LOCK = 'activity-ping';
const PAUSE_MS = 3000;
/** What goes out later than this the phone sends by itself: another try, or the queue after a break of the network. */
const AT_ONCE_MS = 1000;
/** A tag that lies at the phone is read again and again, and nobody has to hold it there. */
const SAME_READING_MS = 10_000;

/** Tells the server that the guard is well, and hears when it has taken that in. */
@Injectable({ providedIn: 'root' })
export class TimeAlarmActivityNotifier {
  private readonly attention = inject(FullAttention);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly notifications = inject(NotificationDAO);
  private readonly time = inject(Time);
  private deregister: (() => void)[] = [];
  /** When the guard gave his last sign of life, whoever has heard of it. By the clock of `performance`, as below. */
  signAt = -Infinity;
  private tagReadAt = -Infinity;

  /** `onAcknowledged` learns how many milliseconds ago the guard gave the sign. */
  activate(onAcknowledged: (timeOffset: number) => void): void {
    const { BUTTON_PRESS, NFC_SCAN, SCREEN_OFF, SCREEN_TOUCHED, REQUEST, RESPONSE } = this.hooks.HOOK;
    const report = () => this.broadCastActivity();
    this.signAt = -Infinity; // of the user before
    this.deregister = [
      this.hooks.register(BUTTON_PRESS, report),
      this.hooks.register(SCREEN_TOUCHED, report),
      // Its request may wait for a position, for the connection, or for what the server knows of the tag.
      this.hooks.register(NFC_SCAN, () => this.isHeldToTag() && report()),
      // An alarm has lit the screen, and it goes dark by itself.
      this.hooks.register(SCREEN_OFF, () => this.attention.hasLitTheScreen() || report()),
      this.hooks.register(REQUEST, (request: HTTPRequest) => isByHand(request) && report()),
      this.hooks.register(RESPONSE, ({ request }: HTTPResponse) => {
        if (!request?.options?.isNotification) return;
        // The phone may have slept before it read the answer.
        onAcknowledged(Math.max(offsetOf(request), steadyAgeOf(request.options.steadyFirstTry)));
      }),
    ];
    this.resume();
  }

  deactivate(): void {
    for (const end of this.deregister) end();
    this.deregister = [];
    this.suspend();
  }

  /** From now on the server gets no sign of life, so that nothing moves an alarm that is about to go off. */
  suspend(): void {
    this.hooks.execute(this.hooks.HOOK.SUSPEND_NOTIFICATIONS);
  }

  resume(): void {
    this.hooks.execute(this.hooks.HOOK.RESUME_NOTIFICATIONS);
  }

  /** At most one every three seconds. An `aggressive` one always goes out, past the queue too. */
  broadCastActivity(aggressive = false): void {
    this.signAt = performance.now();
    if (!this.time.tempLock(LOCK, PAUSE_MS) || aggressive) this.report(aggressive);
  }

  /** A sign that he gave `timeOffset` milliseconds ago. */
  report(aggressive = false, timeOffset = 0): void {
    this.notifications
      .broadcastActivity(aggressive, Date.now() - Math.round(timeOffset))
      .catch((error: unknown) => void this.log.warn('Sign of life not queued', error));
  }

  private isHeldToTag(): boolean {
    const readBefore = this.tagReadAt;
    this.tagReadAt = performance.now();
    return this.tagReadAt - readBefore > SAME_READING_MS;
  }
}

/**
 * A step of a tour or a photo that is sent. What is only read may also be loaded by the phone itself, after a push message
 * or a new start of the app; whoever wants to read it has touched the screen.
 */
function isByHand(request: HTTPRequest): boolean {
  const { isAutomated, isNotification, attemptCount = 0 } = request.options ?? {};
  const isRead = request.method === 'GET';
  return !isRead && !isAutomated && !isNotification && attemptCount <= 1 && offsetOf(request) < AT_ONCE_MS;
}

function offsetOf({ data }: HTTPRequest): number {
  return Number(data?.timeOffset) || 0;
}
