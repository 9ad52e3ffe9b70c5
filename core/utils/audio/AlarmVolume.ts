import { Injectable, inject } from '@angular/core';
import { VolumeControlPlugin } from 'core/utils/audio/VolumeControlPlugin';
import { Log } from 'core/utils/log/Log';

const FIRST_LEVEL = 30;
/** Percent by second; afterwards the top volume is held. */
const LEVELS: Readonly<Record<number, number>> = { 5: 50, 8: 65, 15: 80 };
const LAST_LEVEL_AT = 15;
const RISE_INTERVAL_MS = 1000;
const HOLD_INTERVAL_MS = 2000;

/** Raises the phone's volume while an alarm sounds, and gives the user's own volume back afterwards. */
@Injectable({ providedIn: 'root' })
export class AlarmVolume {
  private readonly control = inject(VolumeControlPlugin);
  private readonly log = inject(Log);
  private usersVolume?: number;
  private timer?: ReturnType<typeof setInterval>;
  /** One step after the other: a level that is still on its way must not come after the user's own volume. */
  private steps: Promise<unknown> = Promise.resolve();

  /** Rises step by step to the top volume and stays there. Fails when the phone does not tell its volume. */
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

  restore(): void {
    clearInterval(this.timer);
    this.timer = undefined;
    this.enqueue(async () => {
      if (this.usersVolume === undefined) return;
      this.log.file.info(`AudioService - Restoring volume at ${this.usersVolume}%`);
      await this.control.setVolume(this.usersVolume);
      this.usersVolume = undefined; // kept when that failed, for the next time
    }).catch(() => undefined);
  }

  private async start(intervalMs: number, firstLevel: number | undefined, everyInterval: () => void): Promise<void> {
    clearInterval(this.timer);
    const timer = (this.timer = setInterval(everyInterval, intervalMs));
    await this.enqueue(async () => {
      if (this.timer !== timer) return;
      try {
        await this.stash();
      } catch (error) {
        if (this.timer === timer) clearInterval(timer); // never change what cannot be given back
        throw error;
      }
      if (firstLevel !== undefined && this.timer === timer) await this.control.setVolume(firstLevel);
    });
  }

  private async stash(): Promise<void> {
    if (this.usersVolume !== undefined) return;
    this.usersVolume = await this.control.getVolume();
    this.log.file.info(`Stashing start volume at ${this.usersVolume}%`);
  }

  private set(level: number): void {
    const { timer } = this;
    this.enqueue(async () => {
      if (this.timer === timer) await this.control.setVolume(level);
    }).catch(() => undefined); // logged there; the next interval tries again
  }

  private enqueue(step: () => Promise<void>): Promise<void> {
    const done = this.steps.then(step);
    this.steps = done.catch(() => undefined);
    return done;
  }
}
