import { Injectable } from '@angular/core';
import { SessionManager } from 'core/utils/storage/session/SessionManager';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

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
  putBack<T extends object>(of: string, loaded: T): T {
    for (const unsent of this.get() ?? []) {
      if (unsent.of !== of) continue;
      const { change, fields } = unsent;
      if (Array.isArray(loaded)) addTo(loaded as Fields[], change);
      else for (const field of fields) (loaded as Fields)[field] = change[field];
    }
    return loaded;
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

  private async forgetSent(): Promise<void> {
    const queued = (this.get() ?? []).filter((unsent) => !this.beingQueued.has(unsent));
    const areWaiting = await Promise.all(queued.map(async ({ ticket }) => ticket?.isWaiting()));
    this.remove(queued.filter((_unsent, index) => !areWaiting[index]));
  }

  private remove(gone: UnsentChange[]): void {
    const all = this.get() ?? [];
    const left = all.filter((unsent) => !gone.includes(unsent));
    if (left.length < all.length) void this.set(left);
  }
}

function addTo(list: Fields[], entry: Fields): void {
  const isThere = list.some((one) => one === entry || (one['id'] !== undefined && one['id'] === entry['id']));
  if (!isThere) list.push(entry);
}
