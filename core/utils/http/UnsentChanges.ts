import { Injectable } from '@angular/core';
import { LeftChangesStorage } from 'core/utils/http/LeftChangesStorage';
import { service } from 'core/utils/service';
import { Serializer } from 'core/utils/storage/Serializer';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';
import { SessionManager } from 'core/utils/storage/session/SessionManager';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { HOOKS } from 'core/utils/tokens/HOOKS';
import { LOG } from 'core/utils/tokens/LOG';

interface UnsentChange {
  of: string;
  /** The changed fields of a record, or an entry that is new in a list. */
  change: Fields;
  /** An emptied field is not stored, and yet it is changed. */
  fields: string[];
  ticket?: RequestTicket;
}

type Fields = Record<string, unknown>;

/**
 * What the user has done and the server does not know yet, also after a restart. Whatever is loaded meanwhile gets it
 * back, or a key that was taken would look free again:
 *
 *     take(key: KeyRecord, user: KeyHolder): Promise<RequestTicket> {
 *       key.user = user;
 *       return this.unsent.keep(`key ${key.id}`, { user }, this.broker.take(key.id));
 *     }
 *
 *     async fetchKeys(canceller?: PromiseLike<unknown>): Promise<KeyRecord[]> {
 *       const load = () => this.broker.fetchKeys(canceller);
 *       await this.loadLatest('keys', load, (keys) => {
 *         for (const key of keys) this.unsent.putBack(`key ${key.id}`, key);
 *         void this.session.set(keys);
 *       });
 *       return this.getKeys();
 *     }
 *
 * A list gets back its new entries: `keep('comments of case 7', comment, …)`, `putBack('comments of case 7', comments)`.
 */
@Injectable({ providedIn: 'root' })
export class UnsentChanges extends SessionManager<UnsentChange[]> {
  private readonly beingQueued = new Set<UnsentChange>();
  private loads = 0;
  /** Counts the sessions that have ended, and the logins that came to nothing. */
  private ends = 0;

  constructor() {
    super('unsent');
  }

  /** Gives the ticket on. A request that does not get into the queue takes the change with it. */
  async keep<T extends RequestTicket>(of: string, change: object, request: Promise<T>): Promise<T> {
    const unsent: UnsentChange = { of, change: change as Fields, fields: Object.keys(change) };
    this.beingQueued.add(unsent);
    void this.set([...(this.get() ?? []), unsent]);
    try {
      const ticket = await request;
      unsent.ticket = ticket;
      // Nothing to write when his session is over.
      if (this.get()?.includes(unsent)) void this.set(this.get());
      return ticket;
    } catch (failure) {
      this.remove([unsent]);
      throw failure;
    } finally {
      this.beingQueued.delete(unsent);
    }
  }

  /** Completes a record or list that has just been loaded. */
  putBack<T extends object>(of: string, loaded: T, changes = this.changesOf(of)): T {
    for (const { change, fields } of changes) {
      if (Array.isArray(loaded)) addTo(loaded as Fields[], change);
      else for (const field of fields) (loaded as Fields)[field] = change[field];
    }
    return loaded;
  }

  /**
   * Completes what the server tells by itself. Unlike the answer to a load this is never older than the arrival of a
   * change: only what still waits counts. Nothing is waited for when nothing was changed.
   */
  putBackWaiting<T extends object>(of: string, news: T): T | Promise<T> {
    const changes = this.changesOf(of);
    return changes.length ? this.findWaiting(changes).then((waiting) => this.putBack(of, news, waiting)) : news;
  }

  /**
   * Every load that puts changes back runs in here, with what it does with the answer. An answer may be older than the
   * arrival of a change; so this is forgotten only when a later load begins.
   */
  async duringLoad<T>(load: () => Promise<T>): Promise<T> {
    if (!this.loads++) void this.forgetSent();
    try {
      return await load();
    } finally {
      this.loads--;
    }
  }

  /** The session ends. What still waits in the queue is known again when the same user comes back. */
  leave(): void {
    this.ends++;
    const user = service(CURRENT_USER).getCurrent();
    const waiting = (this.get() ?? []).filter(({ ticket }) => ticket?.isInQueue());
    if (user && waiting.length) new LeftChangesStorage(user.id).set(serialisableCopy(waiting));
  }

  async comeBack(): Promise<void> {
    const user = service(CURRENT_USER).getCurrent();
    const left = user && new LeftChangesStorage(user.id);
    const changes = left?.entries();
    if (!left || !changes?.length) return;
    const { ends } = this;
    const waiting = await this.findWaiting(service(Serializer).deserialize(changes) as UnsentChange[]);
    if (ends !== this.ends) return; // they are still there for the next login
    if (waiting.length) await this.set([...waiting, ...(this.get() ?? [])]);
    if (ends === this.ends) left.unset();
  }

  private async forgetSent(): Promise<void> {
    const changes = this.get() ?? [];
    const waiting = await this.findWaiting(changes);
    this.remove(changes.filter((unsent) => !waiting.includes(unsent)));
  }

  private changesOf(of: string): UnsentChange[] {
    return (this.get() ?? []).filter((unsent) => unsent.of === of);
  }

  private async findWaiting(changes: readonly UnsentChange[]): Promise<UnsentChange[]> {
    const areWaiting = await Promise.all(
      changes.map(async (unsent) => this.beingQueued.has(unsent) || unsent.ticket?.isWaiting()),
    );
    return changes.filter((_unsent, index) => areWaiting[index]);
  }

  private remove(gone: UnsentChange[]): void {
    const all = this.get() ?? [];
    const left = all.filter((unsent) => !gone.includes(unsent));
    if (left.length < all.length) void this.set(left);
  }
}

/** Start-up step. */
export function startUnsentChanges(): void {
  const hooks = service(HOOKS);
  const { LOGIN_FAILED, LOGIN_STARTED, LOGIN_VALID, LOGOUT, RESET_APP } = hooks.HOOK;
  // Before the queue closes and the session is emptied. A new login may overtake one that is under way.
  const first = { priority: hooks.PRIORITY.HIGH + 1 };
  for (const end of [LOGIN_STARTED, LOGIN_FAILED, LOGOUT, RESET_APP]) {
    hooks.register(end, () => service(UnsentChanges).leave(), first);
  }
  hooks.register(LOGIN_VALID, () => {
    const changes = service(UnsentChanges);
    changes.comeBack().catch((error: unknown) => void service(LOG).warn('Earlier changes not found', error));
  });
}

function addTo(list: Fields[], entry: Fields): void {
  const isThere = list.some((one) => one === entry || (one['id'] !== undefined && one['id'] === entry['id']));
  if (!isThere) list.push(entry);
}
