import { Injectable, inject } from '@angular/core';
import { Hook } from 'core/utils/Hook';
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
    hooks.register(Hook.LOGOUT, end, { priority: hooks.PRIORITY.HIGH });
    hooks.register(Hook.RESET_APP, end, { priority: hooks.PRIORITY.HIGH });
  }

  get id(): number {
    return this.number;
  }

  end(): void {
    this.number++;
  }
}
