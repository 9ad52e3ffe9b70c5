import { Injectable, inject } from '@angular/core';
import { NotFound } from 'core/utils/errors/$error';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { answerWithin } from 'core/utils/plugin/answerWithin';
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
  /** The app asks for its heartbeat with the first screen, which may be there before the phone's facilities are. */
  private queue: Promise<unknown> = inject(Platform)
    .ready()
    .then(() => this.onLoad())
    .catch(() => undefined);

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
  removeTimer(name: string): Promise<void> {
    const running = this.take(name);
    return this.enqueue(() => this.stop(running, this.take(name))); // another one may have been about to start
  }

  removeAll(): Promise<void> {
    return this.enqueue(() => {
      const running = [...this.timers.values()];
      this.timers.clear();
      return this.stop(...running);
    });
  }

  private add(timer: NewTimer): Promise<void> {
    return this.enqueue(async () => {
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
      await answerWithin(LONGEST_ANSWER_MS, (success, failure) => {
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

  /** Goes on after one that cannot be stopped, and fails at the end with the first failure. */
  private async stop(...timers: (PhoneTimer | undefined)[]): Promise<void> {
    const failures: unknown[] = [];
    for (const timer of timers) {
      if (!timer) continue;
      await answerWithin(LONGEST_ANSWER_MS, (success, failure) => timer.stop(success, failure)).catch(
        (failure: unknown) => failures.push(failure),
      );
    }
    if (failures.length) throw failures[0];
  }

  private take(name: string): PhoneTimer | undefined {
    const timer = this.timers.get(name);
    this.timers.delete(name);
    return timer;
  }

  private enqueue(call: () => Promise<void>): Promise<void> {
    const done = this.queue.then(() => {
      if (!this.isInstalled()) throw new NotFound();
      return call();
    });
    this.queue = done.catch(() => undefined);
    return done;
  }
}
