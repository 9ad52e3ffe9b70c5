import { Injectable, inject } from '@angular/core';
import { NotFound } from 'core/utils/errors/$error';
import { Log } from 'core/utils/log/Log';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { PhoneTimer, PhoneTimerClass } from 'core/utils/timer/PhoneTimer';

const FIRST_TICK_MS = 100;
const ONE_SHOT_INTERVAL_MS = 1000;
/** A call that the phone never answers holds the others up for this long. */
const LONGEST_ANSWER_MS = 5000;

interface NewTimer {
  name: string;
  delayMs: number;
  intervalMs: number;
  onTick: (count: number) => void;
}

/** The phone's timers by name. Only one call at a time reaches the phone, in the order in which they were made. */
@Injectable({ providedIn: 'root' })
export class TimerPlugin extends PluginManager<PhoneTimerClass> {
  private readonly log = inject(Log);
  private readonly timers = new Map<string, PhoneTimer>();
  private queue: Promise<unknown> = Promise.resolve();

  constructor() {
    super({ PLUGIN_PATH: 'nativeTimer', PLUGIN_NAME: 'TimerPlugin' });
  }

  /** Calls back once, after `ms`. Replaces a timer of the same name. */
  addTimer(ms: number, name: string, callback: () => unknown): Promise<void> {
    const onTick = () => {
      // Frees the name first: the callback may set a new timer of the same name.
      this.removeTimer(name).catch(() => undefined);
      callback();
    };
    return this.add({ name, delayMs: ms, intervalMs: ONE_SHOT_INTERVAL_MS, onTick });
  }

  /** Calls back again and again, with the phone's own count. */
  addInterval(ms: number, name: string, callback: (count: number) => unknown): Promise<void> {
    return this.add({ name, delayMs: FIRST_TICK_MS, intervalMs: ms, onTick: callback });
  }

  /** From this moment on the timer's ticks are ignored. */
  async removeTimer(name: string): Promise<void> {
    this.requirePlugin();
    const timer = this.take(name);
    if (timer) await this.enqueue(() => this.stop(timer));
  }

  /** Stops every timer, also after one that cannot be stopped, and fails at the end with the first failure. */
  async removeAll(): Promise<void> {
    this.requirePlugin();
    await this.enqueue(async () => {
      const failures: unknown[] = [];
      for (const name of [...this.timers.keys()]) {
        await this.stop(this.take(name)).catch((failure: unknown) => failures.push(failure));
      }
      if (failures.length) throw failures[0];
    });
  }

  private async add(timer: NewTimer): Promise<void> {
    this.requirePlugin();
    await this.enqueue(async () => {
      await this.stop(this.take(timer.name)).catch(() => undefined); // its ticks are ignored anyway
      await this.start(timer);
    });
  }

  private async start({ name, delayMs, intervalMs, onTick }: NewTimer): Promise<void> {
    const timer = new this.plugin!();
    this.timers.set(name, timer);
    const isCurrent = () => this.timers.get(name) === timer;
    const giveUp = (error: unknown) => {
      this.log.error('TimerPlugin', error);
      if (isCurrent()) this.removeTimer(name).catch(() => undefined);
    };
    timer.onStop = () => undefined;
    try {
      await answer((success, failure) => {
        timer.onError = failure;
        timer.onTick = this.inside((count: number) => {
          success(); // it runs, whatever became of the answer
          if (isCurrent()) onTick(count);
        });
        timer.start(delayMs, intervalMs, success, failure);
      });
      timer.onError = this.inside(giveUp);
    } catch (error) {
      giveUp(error);
      throw error;
    }
  }

  private async stop(timer: PhoneTimer | undefined): Promise<void> {
    if (timer) await answer((success, failure) => timer.stop(success, failure));
  }

  private take(name: string): PhoneTimer | undefined {
    const timer = this.timers.get(name);
    this.timers.delete(name);
    return timer;
  }

  private enqueue(call: () => Promise<void>): Promise<void> {
    const done = this.queue.then(call);
    this.queue = done.catch(() => undefined);
    return done;
  }

  private requirePlugin(): void {
    if (!this.isInstalled()) throw new NotFound();
  }
}

function answer(call: (success: () => void, failure: (error: unknown) => void) => void): Promise<void> {
  let limit: ReturnType<typeof setTimeout>;
  return new Promise<void>((resolve, reject) => {
    limit = setTimeout(() => reject('Timeout'), LONGEST_ANSWER_MS);
    call(resolve, reject);
  }).finally(() => clearTimeout(limit));
}
