import { Injectable, inject } from '@angular/core';
import { VolumeControlPlugin } from 'core/utils/audio/VolumeControlPlugin';
import { Log } from 'core/utils/log/Log';

const FIRST_LEVEL = 30;
/** Percent by second; afterwards the top volume is held. */
const LEVELS: Readonly<Record<number, number>> = { 5: 50, 8: 65, 15: 80 };
const LAST_LEVEL_AT = 15;
const RISE_INTERVAL_MS = 1000;
const HOLD_INTERVAL_MS = 2000;
/** A phone that refuses its old volume for longer will not take it at all. */
const MOST_RESTORES = 30;

type Timer = ReturnType<typeof setTimeout>;

/** Raises the phone's volume while an alarm sounds, and gives the user's own volume back afterwards. */
@Injectable({ providedIn: 'root' })
export class AlarmVolume {
  private readonly control = inject(VolumeControlPlugin);
  private readonly log = inject(Log);
  private usersVolume?: number;
  private timer?: Timer;
  /** One step after the other: a level that is still on its way must not come after the user's own volume. */
  private steps: Promise<unknown> = Promise.resolve();

  /** Rises step by step to the top volume and stays there. */
  rise(top: number): Promise<void> {
    this.log.file.quiet('Rising volume');
    let second = 0;
    return this.start(RISE_INTERVAL_MS, FIRST_LEVEL, () => {
      if (second > LAST_LEVEL_AT) return void this.hold(top).catch(() => undefined);
      const level = LEVELS[second++];
      if (level < top) this.set(level);
    });
  }

  /** Keeps the volume at a level, whoever changes it. */
  hold(level: number): Promise<void> {
    this.log.file.info(`Locking Volume to ${level}%`);
    return this.start(HOLD_INTERVAL_MS, undefined, () => this.set(level));
  }

  /** Tries again until the phone has taken it. A new alarm ends that, and has the user's volume still in mind. */
  restore(triesLeft = MOST_RESTORES): void {
    clearInterval(this.timer);
    const timer = (this.timer = setTimeout(() => triesLeft && this.restore(triesLeft - 1), HOLD_INTERVAL_MS));
    this.enqueue(timer, async () => {
      if (this.usersVolume !== undefined) {
        this.log.file.info(`AudioService - Restoring volume at ${this.usersVolume}%`);
        await this.control.setVolume(this.usersVolume);
        this.usersVolume = undefined;
      }
      this.end(timer);
    }).catch(() => undefined);
  }

  private async start(intervalMs: number, firstLevel: number | undefined, everyInterval: () => void): Promise<void> {
    clearInterval(this.timer);
    const timer = (this.timer = setInterval(everyInterval, intervalMs));
    await this.enqueue(timer, () => this.stash());
    if (firstLevel !== undefined) await this.enqueue(timer, () => this.control.setVolume(firstLevel));
  }

  private async stash(): Promise<void> {
    if (this.usersVolume !== undefined) return;
    try {
      this.usersVolume = await this.control.getVolume();
    } catch (error) {
      // Better a phone that stays loud than an alarm that nobody hears.
      return void this.log.warn('The phone does not tell its volume', error);
    }
    this.log.file.info(`Stashing start volume at ${this.usersVolume}%`);
  }

  private set(level: number): void {
    // A failure is logged there, and the next interval tries again.
    this.enqueue(this.timer, () => this.control.setVolume(level)).catch(() => undefined);
  }

  private end(timer: Timer): void {
    clearInterval(timer);
    if (this.timer === timer) this.timer = undefined;
  }

  /** What belongs to a timer that has ended meanwhile is left out. */
  private enqueue(timer: Timer | undefined, step: () => Promise<void>): Promise<void> {
    const done = this.steps.then(() => (this.timer === timer ? step() : undefined));
    this.steps = done.catch(() => undefined);
    return done;
  }
}
