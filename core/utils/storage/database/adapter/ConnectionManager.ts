import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { answerWithin } from 'core/utils/plugin/answerWithin';
import type { DBObjectStores } from 'core/utils/storage/database/adapter/DBObjectStore';
import { SQLite } from 'core/utils/storage/database/adapter/SQLite';
import { LOG } from 'core/utils/tokens/LOG';

/** Without a limit, a phone whose databases have gone silent would let nobody log in. */
const LONGEST_OPENING_MS = 10_000;

/** Opens every database once, for all store managers of its stores together. */
@Injectable({ providedIn: 'root' })
export class ConnectionManager {
  private readonly hooks = inject(HookService);
  private readonly log = inject(LOG);
  private readonly openings = new Map<string, Promise<SQLite>>();

  /** An opening that failed is forgotten: the next call opens the database anew. */
  open(name: string, stores: DBObjectStores): Promise<SQLite> {
    let opening = this.openings.get(name);
    if (!opening) {
      opening = this.connect(name, stores);
      this.openings.set(name, opening);
      const failed = opening;
      opening.catch(() => this.forget(name, failed));
    }
    return opening;
  }

  close(name: string): void {
    const opening = this.openings.get(name);
    if (!opening) return;
    this.openings.delete(name);
    opening
      .then((database) => database.close())
      .then(() => this.log.file.info(`${SQLite.dbName} database "${name}" closed.`))
      // Nobody waits, and a database that did not open or close leaves nothing to mend.
      .catch(() => undefined);
  }

  /** Closes the database at the next logout, and tells so at once. */
  autoClose(name: string, onClosed: () => void): void {
    const closeAtLogout = () => {
      this.close(name);
      onClosed();
    };
    this.hooks.register(this.hooks.HOOK.LOGOUT, closeAtLogout, { cleanupOnExecution: true });
  }

  private async connect(name: string, stores: DBObjectStores): Promise<SQLite> {
    const database = new SQLite(name, stores);
    await answerWithin(LONGEST_OPENING_MS, (ok, err) => void database.open().then(ok, err));
    this.log.file.info(`${SQLite.dbName} database "${name}" opened.`);
    return database;
  }

  private forget(name: string, failed: Promise<SQLite>): void {
    if (this.openings.get(name) === failed) this.openings.delete(name);
  }
}
