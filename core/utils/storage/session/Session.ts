import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';

/** The slices of the session by name. */
export type SessionPool = Record<string, unknown>;

/** The user's working state in memory. */
@Injectable({ providedIn: 'root' })
export class Session {
  /** False while a very large zone is current: writing it at every change would slow the phone down. */
  canPersist = true;
  private pool: SessionPool = {};

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => this.set({}));
    hooks.register(hooks.HOOK.LOGOUT, () => (this.canPersist = true));
  }

  /** The live pool, not a copy. */
  get(): SessionPool {
    return this.pool;
  }

  set(pool: SessionPool): void {
    this.pool = pool;
  }
}
