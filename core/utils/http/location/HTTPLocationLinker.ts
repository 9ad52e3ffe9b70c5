import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { CaseTrackerPermissionModal } from 'core/utils/http/location/CaseTrackerPermissionModal';
import { sentForm } from 'core/utils/http/location/sentForm';
import { Log } from 'core/utils/log/Log';
import { SyncService } from 'core/utils/sync/SyncService';
import { Time } from 'core/utils/time/Time';

/** How long a request waits for its position. */
const HOLD_MS = 20_000;
/** Each hold is renewed before the queue can see its end. */
const RENEW_AFTER_MS = HOLD_MS - 1000;
/** How many times, for a user who is asked for the permission: two minutes. */
const RENEWALS = 5;
/** Two tries, the second with less demands on the phone; both end before the hold does. */
const PHASE_MS = HOLD_MS / 2 - 250;
const FRESH_MS = 5000;
const GOOD_METRES = 60;
/** Better than nothing, at the end. */
const ROUGH_METRES = 2500;
const STORED_WITHIN_MS = 1000;
/** Nobody was asked when it is there sooner. */
const LONG_ANSWER_MS = 1000;

/** Gives a queued request the place where the user was. The request waits for it for a moment, not for ever. */
@Injectable({ providedIn: 'root' })
export class HTTPLocationLinker {
  private readonly config = inject(Config);
  private readonly locations = inject(LocationService);
  private readonly log = inject(Log);
  private readonly permission = inject(CaseTrackerPermissionModal);
  private readonly queue = inject(SyncService);
  private readonly time = inject(Time);
  private latest?: Position;

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.NEW_POSITION, (position: Position) => (this.latest = position));
  }

  /** Before the request is queued: there it waits for its position. */
  hold({ options }: HTTPRequest): void {
    // The moment of the action, not that of an answer to a question about permissions.
    options!.firstTryTimestamp ??= Date.now();
    options!.heldUntil = Date.now() + HOLD_MS;
  }

  /** Asks the user, if he has to be asked, and finds the position. Never fails. */
  async link(request: HTTPRequest): Promise<void> {
    const askedAt = Date.now();
    // Only who does something himself is asked: his phone hears a beacon every few steps.
    const mayLocate = request.options!.isAutomated ? this.permission.isGiven() : await this.askUser(request);
    if (!mayLocate) return this.release(request);
    // The search begins only now.
    if (Date.now() - askedAt > LONG_ANSWER_MS) await this.holdOn(request);
    const isMocked = this.config.stage.dev.location.mock.path && this.latest;
    await (isMocked ? this.release(request, this.latest) : this.locate(request));
  }

  private async askUser(request: HTTPRequest): Promise<boolean> {
    let renewals = 0;
    const timer = setInterval(() => renewals++ < RENEWALS && void this.holdOn(request), RENEW_AFTER_MS);
    try {
      const answer = await this.permission.show({
        notEnabled: 'LOCATION_NOT_ENABLED_FOR_CASE_TRACKING',
        notAuthorized: 'LOCATION_NOT_AUTHORIZED_FOR_CASE_TRACKING',
      });
      return !!answer;
    } catch (error) {
      this.log.warn('The user could not be asked for the location', error);
      return false;
    } finally {
      clearInterval(timer);
    }
  }

  /** What went out while he was thinking stays as it is. */
  private async holdOn(request: HTTPRequest): Promise<void> {
    this.hold(request);
    await this.queue.syncRequest(request).catch((reason: unknown) => void this.log.warn('Not held any longer', reason));
  }

  private async locate(request: HTTPRequest): Promise<void> {
    this.log.file.quiet('Fetching location');
    this.ask(true);
    let found = this.isGood(FRESH_MS) || (await this.waitForGood());
    if (!found) {
      this.ask(false);
      found = await this.waitForGood();
    }
    if (!found) this.log.warn('Fetch failed', 'No position is good enough');
    await this.release(request, this.isUsable(ROUGH_METRES, HOLD_MS) ? this.latest : undefined);
  }

  /** New positions arrive by the hook, from whatever source; a phone that cannot tell says so here. */
  private ask(highAccuracy: boolean): void {
    this.locations.fetchLocation(highAccuracy).catch(() => undefined);
  }

  private waitForGood(): Promise<boolean> {
    return this.time
      .wait(() => this.isGood(HOLD_MS), PHASE_MS)
      .then(
        () => true,
        () => false,
      );
  }

  private isGood(oldestMs: number): boolean {
    return this.isUsable(GOOD_METRES, oldestMs);
  }

  private isUsable(metres: number, oldestMs: number): boolean {
    const { accuracy = Infinity, recordedTimestamp = 0 } = this.latest ?? {};
    return accuracy < metres && Date.now() - recordedTimestamp < oldestMs;
  }

  /** Ends the hold, with a position if there is one. A request that has gone out meanwhile is not sent again. */
  private async release(request: HTTPRequest, position?: Position): Promise<void> {
    try {
      await this.time.wait(() => this.queue.isQueued(request), STORED_WITHIN_MS);
      request.options!.heldUntil = undefined;
      if (position) request.data = { ...request.data, position: sentForm(position) };
      await this.queue.syncRequest(request);
    } catch (reason) {
      this.log.warn('Could not update request position:', reason);
    }
  }
}
