import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Time } from 'core/utils/time/Time';

interface CoolDownOptions {
  /** A refused call of `executeIfPossible` runs after the pause instead of failing. */
  singleChain?: boolean;
}

interface Limiter extends CoolDownOptions {
  coolDownInMs: number;
  coolDownOccurrenceThreshold: number;
  coolDownTimeThresholdInMs: number;
  firstTimeStamp: number;
  currentCount: number;
}

/**
 * Named limits for work that must not run too often. A limit lets some calls pass in each window of time; one call
 * more closes it until the pause, counted from the start of that window, is over.
 */
@Injectable({ providedIn: 'root' })
export class CoolDownService {
  private readonly time = inject(Time);
  private readonly limiters = new Map<string, Limiter>();

  /** Sets a limit up. The first registration of a name wins, so callers may register before every use. */
  addCoolDownConfig(
    name: string,
    pauseMs?: number,
    calls?: number,
    windowMs?: number,
    options?: CoolDownOptions,
  ): void {
    if (this.limiters.has(name)) return;
    this.limiters.set(name, {
      coolDownInMs: pauseMs || 1000,
      coolDownOccurrenceThreshold: calls || 1,
      coolDownTimeThresholdInMs: windowMs || 1000,
      firstTimeStamp: _.unixDate(),
      currentCount: 0,
      ...options,
    });
  }

  /** Counts one call, and tells whether it is refused. */
  isCooling(name: string): boolean {
    const limiter = this.limiter(name);
    const now = _.unixDate();
    const elapsedMs = Math.ceil(Math.abs(now - limiter.firstTimeStamp) / 1000) * 1000;
    const openWindow = (count: number) => Object.assign(limiter, { currentCount: count, firstTimeStamp: now });

    limiter.currentCount++;
    if (elapsedMs > limiter.coolDownInMs) openWindow(0);
    if (limiter.currentCount > limiter.coolDownOccurrenceThreshold + 1) return true;
    if (elapsedMs > limiter.coolDownTimeThresholdInMs) openWindow(1);
    return limiter.currentCount > limiter.coolDownOccurrenceThreshold;
  }

  /** Runs the function unless its limit refuses it. Whoever ignores the rejection simply drops the work. */
  executeIfPossible<T>(name: string, callback: () => T | Promise<T>): T | Promise<T> {
    if (!this.isCooling(name)) return callback();

    const limiter = this.limiter(name);
    if (limiter.singleChain) return this.time.delay(limiter.coolDownInMs).then(callback);
    const refused = Promise.reject<T>(new Error('Cooldown active'));
    refused.catch(_.emptyFn);
    return refused;
  }

  private limiter(name: string): Limiter {
    const limiter = this.limiters.get(name);
    if (!limiter) throw new Error(`No cool-down is registered for ${name}`);
    return limiter;
  }
}
