import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';

/**
 * Tells one login from the next. A request remembers the login it was made in: its reply may come when somebody else
 * holds the phone.
 */
@Injectable({ providedIn: 'root' })
export class CurrentLogin {
  private number = 0;

  constructor() {
    const hooks = inject(HookService);
    const end = () => this.end();
    hooks.register(hooks.HOOK.LOGOUT, end, { priority: hooks.PRIORITY.HIGH });
    hooks.register(hooks.HOOK.RESET_APP, end, { priority: hooks.PRIORITY.HIGH });
  }

  get id(): number {
    return this.number;
  }

  end(): void {
    this.number++;
  }
}
