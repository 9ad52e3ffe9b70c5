import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { NoUserSession, NotLoaded } from 'core/utils/errors/$error';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { INSISTENT_RETRY_MS } from 'core/utils/http/retrySchedule';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import type { Observer } from 'core/utils/model/Observer';
import type { Progress } from 'core/utils/model/Progress';
import { NetworkService } from 'core/utils/network/NetworkService';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';
import { isFull } from 'core/utils/storage/isFull';
import { GivenUpRequests } from 'core/utils/sync/GivenUpRequests';
import { printRequestStorage } from 'core/utils/sync/printRequestStorage';
import type { QueuedRow } from 'core/utils/sync/QueuedRow';
import { ProgressRecord, QueueProgress } from 'core/utils/sync/QueueProgress';
import { SyncPass } from 'core/utils/sync/SyncPass';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import { RESYNC_MS, UnwrittenRequests } from 'core/utils/sync/UnwrittenRequests';
import { UserQueue } from 'core/utils/sync/UserQueue';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';

const SHOWN_AFTER_PASS_MS = 500;
const LISTED_ROWS = 26;

/**
 * The offline queue: what the user does without a connection reaches the server when there is one, once, in order and
 * under his name. It works in passes over the rows of whoever is logged in.
 */
@Injectable({ providedIn: 'root' })
export class SyncService {
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly progress = inject(QueueProgress);
  private readonly unwritten = inject(UnwrittenRequests);

  /** For the animations of screens: set while a pass runs, and a moment longer. */
  bSyncActive = false;
  private queue?: UserQueue;
  private pass?: SyncPass;
  private isWanted = false;
  private timer?: ReturnType<typeof setInterval>;
  private retry?: ReturnType<typeof setTimeout>;
  /** What was queued once. Whoever comes back with it wants to change it, not to send it again. */
  private readonly taken = new WeakSet<HTTPRequest>();

  constructor() {
    const reset = () => this.reset();
    this.hooks.register(this.hooks.HOOK.RESET_APP, reset);
    this.hooks.register(this.hooks.HOOK.LOGIN_FAILED, reset);
    // Before the user's database closes.
    this.hooks.register(this.hooks.HOOK.LOGOUT, reset, { priority: this.hooks.PRIORITY.HIGH });
    this.hooks.register(this.hooks.HOOK.CONNECTION_ESTABLISHED, () => this.startSyncing());
  }

  /** `all`, and each priority that has rows. */
  get oProgress(): ProgressRecord {
    return this.progress.record;
  }

  /** Loads the queue of whoever has just logged in. */
  init(): void {
    this.reset();
    const user = service(CURRENT_USER).getCurrent();
    if (!user) throw new NoUserSession();
    this.queue = new UserQueue(user, this.unwritten.of(user.id));

    const { resyncTime, dev, debug } = this.config.stage;
    if (debug) void printRequestStorage(this.queue.rows);
    if (dev.disable.intervalSync) return;
    const sync = () => {
      this.storeLater();
      this.startSyncing();
    };
    this.timer = setInterval(sync, resyncTime || RESYNC_MS);
    this.startSyncing();
  }

  /**
   * Resolves when the request is in the queue. A request that waits there already is changed; one that has gone out
   * meanwhile is not sent again. What is urgent goes out at once, whether the database answers or not.
   */
  async syncRequest(request: HTTPRequest): Promise<void> {
    this.log.file.quiet('Sync', request);
    request.updateTimeStamp();
    const { queue } = this;
    if (!queue) throw new NotLoaded();
    const isUrgent = request.options!.priority >= Priority.HIGH;
    // Only who knows all rows can tell a new one from them.
    if (!isUrgent) await queue.load().catch(() => undefined);
    const row = queue.rows.index.get(request.$s.h);
    const isWaiting = !!row && row.reqId === request.options!.$reqId;
    if (this.taken.has(request) && (!isWaiting || row.isSettled)) return;

    const { uniqueMarker, ticketLineSpot: spot } = request.options!;
    const older = uniqueMarker ? queue.rows.index.newestOf(uniqueMarker) : undefined;
    // Made from a placeholder that was replaced or withdrawn at that very moment.
    const isLate = !!uniqueMarker && !!spot?.resolved && (older?.spot !== spot.$s.h || older.isSettled);
    if (isLate) return;

    this.taken.add(request);
    queue.expect(request.options!);
    try {
      const storing = isWaiting ? queue.rows.update(row, request) : queue.rows.add(request);
      // Only the newest of one marker goes out.
      const isNewer = !!older && older !== row && !older.isSettled;
      if (isNewer && older.reqId !== request.options!.$reqId) queue.forget(older.reqId);
      const replacing = isNewer ? queue.rows.replace(older, request.$s.h, storing) : storing;
      if (isUrgent) this.startSyncing(true);
      await replacing;
    } catch (error) {
      // Saved in the moment of the logout: who is told that it is safe may also close the app now.
      if (queue !== this.queue) await this.unwritten.writeOf(queue.user.id);
      // An alarm may be at the server before that.
      if (isIn(queue, request.options!.$reqId)) this.warn(error, request);
    }
    if (queue !== this.queue) return;
    this.progress.recount(queue.rows.index.count());
    this.hooks.execute(this.hooks.HOOK.OFFLINE_REQUEST_ADDED, request);
    this.startSyncing(true);
  }

  /** Takes back the request with this marker, unless it is on its way already. */
  async withdraw(uniqueMarker: string): Promise<void> {
    const { queue } = this;
    await queue?.load().catch(() => undefined);
    const row = queue?.rows.index.newestOf(uniqueMarker);
    if (!queue || !row || row.isSettled) return;
    queue.forget(row.reqId);
    await queue.rows.settle(row);
    if (queue === this.queue) this.progress.recount(queue.rows.index.count());
  }

  isQueued(request: HTTPRequest): Promise<boolean> {
    const row = this.currentQueue().rows.index.get(request.$s.h);
    return Promise.resolve(!!row && !row.isSettled);
  }

  /** By the id of the request. As long as the queue cannot tell, it waits. */
  async isWaiting(reqId: string): Promise<boolean> {
    const { queue } = this;
    try {
      await queue?.load();
    } catch {
      return true;
    }
    return !queue || isIn(queue, reqId);
  }

  /** By the id of the request: false also when no queue is loaded. */
  isInQueue(reqId: string): boolean {
    return !!this.queue && isIn(this.queue, reqId);
  }

  /** By the id of the request: what was kept of the reply for those that wait for it. */
  async getReply(reqId: string): Promise<unknown> {
    const { queue } = this;
    await queue?.load().catch(() => undefined);
    const replies = queue?.rows.replies;
    return replies?.has(reqId) ? (await replies.get(reqId))?.data : undefined;
  }

  /** By the id of the request. One that was sent is known as long as its reply is kept. */
  async hasTaken(reqId: string): Promise<boolean> {
    const { queue } = this;
    await queue?.load().catch(() => undefined);
    return !!queue && (!!queue.rows.index.find(reqId) || queue.rows.replies.has(reqId));
  }

  /**
   * By the id of a request whose reply is to be kept: the app was killed before there was room for it on a full phone.
   * What waits for that reply would wait for ever. False as long as the queue cannot tell.
   */
  isForgotten(reqId: string): boolean {
    const { isLoaded, rows } = this.queue ?? {};
    return !!isLoaded && !rows!.index.find(reqId) && !rows!.replies.has(reqId);
  }

  /** By the id of the request: it goes out also when the app ends now. */
  isStored(reqId: string): boolean {
    const rows = this.queue?.rows;
    const row = rows?.index.find(reqId);
    return !row || !rows!.unwritten.requests.has(row.hash);
  }

  /** Asks for a pass; an aggressive call gets one after the pass that is running. */
  startSyncing(aggressive = false): void {
    if (!this.queue) return;
    if (this.pass?.isStuck()) {
      this.log.warn('Sync stuck, restarting.');
    } else if (this.pass) {
      this.isWanted ||= aggressive;
      this.pass.sendUrgent();
      return;
    }
    void this.startPass(this.queue);
  }

  /** What the user did and the server does not know yet, also when it rests after a failure. */
  countWaiting(): number {
    const rows = this.queue ? [...this.queue.rows.index.all()] : [];
    return rows.filter((row) => row.isNamed && !row.isSettled).length;
  }

  /** Whether something waits whose address has one of these parts. */
  async isAnyWaitingFor(parts: readonly string[]): Promise<boolean> {
    const waiting = await this.listWaiting(this.currentQueue());
    return waiting.some(({ url }) => parts.some((part) => url.includes(part)));
  }

  /** The first rows, for the user's list. */
  async getQueuedRequests(): Promise<StoredRequest[]> {
    const queue = this.currentQueue();
    const waiting = await this.listWaiting(queue);
    // What the user has done himself comes first: he must not read that all is sent.
    const first = [...waiting.filter((row) => row.isNamed), ...waiting.filter((row) => !row.isNamed)].slice(
      0,
      LISTED_ROWS,
    );
    const stored = await Promise.all(first.map((row) => queue.rows.read(row).catch(() => row.outline)));
    return stored.filter((row) => row !== undefined);
  }

  /** The user does not want to wait for the next try. */
  async forceRequestSync(request: StoredRequest | undefined): Promise<void> {
    const { rows } = this.currentQueue();
    const row = request && rows.index.get(request.$s.h);
    if (!row) return;
    await rows.tryAgain(row);
    this.startSyncing(true);
  }

  getProgressWithMinPriority(priority: number): Progress {
    return this.progress.from(priority);
  }

  addObserver(observer: Observer): void {
    this.progress.add(observer);
  }

  removeObserver(observer: Observer): void {
    this.progress.remove(observer);
  }

  private async startPass(queue: UserQueue): Promise<void> {
    this.pass?.end();
    const pass = new SyncPass(queue);
    this.pass = pass;
    this.isWanted = false;
    this.bSyncActive = true;
    try {
      await pass.run();
    } catch (reason) {
      // No connection, a logout: the rows stay, and the next pass goes on with them.
      this.log.debug('Sync ended', reason);
    }
    if (this.pass !== pass) return;
    this.pass = undefined;
    if (this.isWanted) return void this.startPass(queue);
    clearTimeout(this.retry);
    const isUrgent = queue.rows.index.hasInsistent() && !service(NetworkService).isCutOff;
    if (isUrgent) this.retry = setTimeout(() => this.startSyncing(), INSISTENT_RETRY_MS);
    setTimeout(() => (this.bSyncActive = !!this.pass), SHOWN_AFTER_PASS_MS);
  }

  private reset(): void {
    clearInterval(this.timer);
    clearTimeout(this.retry);
    this.pass?.end();
    this.pass = undefined;
    this.queue?.close();
    this.queue = undefined;
    this.isWanted = false;
    this.bSyncActive = false;
    this.progress.reset();
    this.storeLater();
  }

  private storeLater(): void {
    void this.unwritten.write(() => this.queue?.rows);
  }

  private async listWaiting(queue: UserQueue): Promise<QueuedRow[]> {
    await queue.load().catch(() => undefined); // what this login has queued is known in any case
    return [...queue.rows.index.all()].filter((row) => !row.isPing && !row.isSettled);
  }

  private currentQueue(): UserQueue {
    if (!this.queue) throw new NotLoaded();
    return this.queue;
  }

  /** The request waits in memory until there is room for it; the user can make some. */
  private warn(error: unknown, { options }: HTTPRequest): void {
    this.log.error('Adding Request failed', error);
    this.storeLater();
    if (isFull(error)) service(ToastService).showLongToast('PHONE_STORAGE_FULL');
    else if (!options?.isAutomated) service(ToastService).showLongToast('ENTRY_NOT_STORED');
  }
}

function isIn({ rows }: UserQueue, reqId: string): boolean {
  const row = rows.index.find(reqId);
  return !!row && !row.isSettled;
}

/** Start-up step: each login has its queue. */
export function startSyncService(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.LOGIN_VALID, () => service(SyncService).init());
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => void service(GivenUpRequests).show());
}
