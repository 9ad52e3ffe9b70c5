import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { DuplicateException } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';

interface Waiter {
  reject(reason: unknown): void;
  deregister(): void;
}

/** Holds back what is meant for the user until somebody sees the app. */
@Injectable({ providedIn: 'root' })
export class ScreenWatcher {
  private readonly hooks = inject(HookService);
  private readonly status = inject(HardwareStatus);
  private readonly waiters = new Map<string, Waiter>();

  isActive(): boolean {
    return this.status.view.active;
  }

  /** Resolves once the app is in the foreground. A newer call with the same id replaces an older one. */
  waitForActivation(id = _.randomString()): Promise<void> {
    const older = this.waiters.get(id);
    if (older) {
      this.waiters.delete(id);
      older.deregister();
      older.reject(new DuplicateException());
    }
    if (this.isActive()) return Promise.resolve();

    return new Promise((resolve, reject) => {
      const activate = () => {
        this.waiters.delete(id);
        resolve();
      };
      const deregister = this.hooks.register(this.hooks.HOOK.APP_RESUMED, activate, { cleanupOnExecution: true });
      this.waiters.set(id, { reject, deregister });
    });
  }
}
