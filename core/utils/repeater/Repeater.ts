import * as _ from 'core/utils/_';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';

/** Time that an attempt has to end after it was told to give up. */
const GIVE_UP_MS = 2000;
/** Keeps a lost connection from turning into a tight loop. */
const PAUSE_MS = 1000;

/** One attempt. When the canceller resolves, it is to give up and settle. */
type Attempt<T> = (canceller: Promise<void>) => Promise<T>;

/** Runs attempts until one succeeds. The element `repeater` shows how it goes. */
export class Repeater<T = unknown> {
  /** Set while a run is under way. */
  active = false;
  /** Attempts that the run has started. */
  attempts = 0;
  /** Set while an attempt is pending. */
  resolving = false;

  private readonly time = service(Time);
  private run?: symbol;
  private giveUp?: () => void;

  constructor(private readonly attempt: Attempt<T>) {}

  /** A new run takes the place of one under way, whose caller hears nothing more of it. */
  async repeat({ timeout }: { timeout?: number } = {}): Promise<T> {
    const run = (this.run = Symbol());
    this.active = true;
    this.attempts = 0;
    try {
      this.giveUp?.();
      if (this.resolving) await this.time.wait(() => !this.resolving, GIVE_UP_MS);
      while (this.run === run) {
        const success = await this.tryOnce(timeout || 10_000);
        if (success) return success.value;
      }
      return new Promise<never>(() => undefined);
    } finally {
      if (this.run === run) this.active = false;
    }
  }

  /** Ends the run and its attempt. */
  cancel(): void {
    this.run = undefined;
    this.active = false;
    this.giveUp?.();
  }

  /** The result of an attempt, or nothing when the next one may start. */
  private async tryOnce(timeoutMs: number): Promise<{ value: T } | undefined> {
    const run = this.run;
    this.attempts++;
    const result = this.attempt(new Promise((resolve) => (this.giveUp = resolve)));
    if (!_.isPromise(result)) throw 'Function does not return a promise!';

    this.resolving = true;
    const outcome = result.then(
      (value) => ({ value }),
      () => undefined,
    );
    void outcome.then(() => (this.resolving = false));

    const expired = await Promise.race([outcome.then(() => false), this.time.delay(timeoutMs).then(() => true)]);
    if (!expired) {
      const success = await outcome;
      if (!success) await this.time.delay(PAUSE_MS);
      return success;
    }
    this.giveUp?.();
    const settled = await Promise.race([outcome.then(() => true), this.time.delay(GIVE_UP_MS).then(() => false)]);
    if (!settled && this.run === run) throw 'Timeout';
    return settled ? outcome : undefined;
  }
}
