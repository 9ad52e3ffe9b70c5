import { Injectable, NgZone, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { answerWithin } from 'core/utils/plugin/answerWithin';
import { optionalService } from 'core/utils/service';
import { SCREENS } from 'core/utils/tokens/SCREENS';

/** A screen whose action buttons are disabled for a moment after a tap. */
export interface LockableScreen {
  controlsLocked?: boolean;
}

/** Delays, waits, and locks against repeated calls. */
@Injectable({ providedIn: 'root' })
export class Time {
  private readonly zone = inject(NgZone);
  private readonly pending = new Map<string, ReturnType<typeof setTimeout>>();
  private readonly passedAt = new Map<string, number>();

  delay(ms = 0): Promise<void> {
    return new Promise((resolve) => this.zone.runOutsideAngular(() => setTimeout(resolve, ms)));
  }

  /** Resolves when the page has had a moment for other things. No clock that is slow or stands still holds it up. */
  nextTurn(): Promise<void> {
    const { port1, port2 } = new MessageChannel();
    return new Promise((resolve) => {
      port1.onmessage = () => {
        port1.close();
        resolve();
      };
      port2.postMessage(undefined);
    });
  }

  /** Handed to requests as their canceller, so that they give up after that time. */
  tenSeconds(): Promise<void> {
    return this.delay(10_000);
  }

  /** For promise chains: passes a value on, later. */
  delayResolve(ms: number): <T>(value: T) => Promise<T> {
    return (value) => this.delay(ms).then(() => value);
  }

  /** Runs the function on the next turn; the screens are refreshed afterwards. */
  async invokeApply<T = void>(callback?: () => T | Promise<T>): Promise<T | undefined> {
    await this.delay();
    return this.zone.run(() => callback?.());
  }

  /**
   * Resolves once the condition holds, checked at once and then at every interval. Rejects with "Timeout", also when the
   * condition never answers, or with the condition's own failure.
   */
  async wait(condition: () => unknown, limitMs?: number, intervalMs?: number): Promise<void> {
    // Not the wall clock: it may be set while we wait.
    const end = performance.now() + (limitMs || 10_000);
    while (performance.now() < end) {
      await this.delay();
      const answer = condition();
      if (_.isPromise(answer) && !(await settlesWithin(end - performance.now(), answer))) break;
      const holds = await answer;
      if (performance.now() >= end) break;
      if (holds) return;
      await this.delay(intervalMs || 100);
    }
    throw 'Timeout';
  }

  /** Waits until the value at a path of the record, "installedVersion.js", is there. */
  waitToLoad(record: object, path: string, limitMs?: number): Promise<void> {
    return this.wait(() => _.isDefined(_.get(record, path)), limitMs);
  }

  /** Of several calls with one marker only the last one's function runs, `ms` after that call. */
  waitForLast(marker: string | null | undefined, callback: () => unknown, ms?: number): void {
    const name = _.removeNonAsciiCharacters(marker);
    if (!name) return;
    clearTimeout(this.pending.get(name));
    const run = () => {
      this.pending.delete(name);
      callback();
    };
    this.pending.set(
      name,
      this.zone.runOutsideAngular(() => setTimeout(run, ms || 1000)),
    );
  }

  /** False lets the caller go ahead, true stops it: one call passes every `ms`. Without a marker the screen's name. */
  tempLock(marker?: string | null, ms?: number): boolean {
    const name = this.lockName(marker);
    if (!name) return false;
    const now = _.unixDate();
    const passedAt = this.passedAt.get(name);
    // The absolute distance, so that a clock that was set back never locks for long.
    if (passedAt !== undefined && Math.abs(now - passedAt) <= (ms || 1000)) return true;
    this.passedAt.set(name, now);
    return false;
  }

  resetLock(marker?: string | null): void {
    this.passedAt.delete(this.lockName(marker));
  }

  /** True when the screen is locked after a tap; otherwise locks it for a moment. */
  lockControls(screen: LockableScreen, ms?: number): boolean {
    if (screen.controlsLocked) return true;
    screen.controlsLocked = true;
    this.zone.run(() => setTimeout(() => (screen.controlsLocked = false), ms || 300));
    return false;
  }

  private lockName(marker: string | null | undefined): string {
    return _.removeNonAsciiCharacters(marker ?? optionalService(SCREENS)?.current?.name ?? '');
  }
}

function settlesWithin(limitMs: number, answer: PromiseLike<unknown>): Promise<boolean> {
  const settled = answerWithin<unknown>(limitMs, (end) => void answer.then(end, end));
  return settled.then(
    () => true,
    () => false,
  );
}
