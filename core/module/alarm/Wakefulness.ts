import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';

/** The heartbeat comes every second; one that is so late was due while the phone slept. */
const SLEEP_MS = 5000;

/** Knows since when the phone has been awake without a break: asleep it warns nobody, and reads no answer. */
@Injectable({ providedIn: 'root' })
export class Wakefulness {
  private awakeSince = performance.now();
  private beat = { steady: performance.now(), shown: Date.now() };

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.TICK, () => this.note());
  }

  /** By the clock of `performance`. */
  get since(): number {
    this.note(); // what was due in the sleep may come before the first heartbeat
    return this.awakeSince;
  }

  /** The steady clock stands still while some phones sleep, and the other one may be set: a leap of either counts. */
  private note(): void {
    const now = { steady: performance.now(), shown: Date.now() };
    const silentMs = Math.max(now.steady - this.beat.steady, now.shown - this.beat.shown);
    if (silentMs > SLEEP_MS) this.awakeSince = now.steady;
    this.beat = now;
  }
}
