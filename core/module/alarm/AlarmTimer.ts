import { inject } from '@angular/core';
import type { Alarm } from 'core/module/alarm/Alarm';
import { Countdown } from 'core/module/alarm/Countdown';
import { Wakefulness } from 'core/module/alarm/Wakefulness';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Time } from 'core/utils/time/Time';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import type { TimeoutOptions } from 'core/utils/timer/NativeTimerService';

const LAST_MOMENTS_MS = 3000;
/** The warning has to be gone. */
const ALARM_AFTER_MS = 500;
/** So long the guard has to answer, at least. */
export const WARNING_MS = 30_000;
/** At the last moments; timers are not exact. */
const SHORTEST_WARNING_MS = WARNING_MS - LAST_MOMENTS_MS - 2000;
/** Somebody may be lying there: a phone that falls asleep again and again calls for help all the same. */
const MOST_DELAYS = 3;

interface Source {
  /** Of the phone's timer. */
  timer: string;
  /** In the log. */
  name: string;
  alarm: Alarm;
  /** Since when the guard is told that it is near, by the clock of `performance`; `Infinity` when nobody has told him. */
  warnedAt: () => number;
  /** Nothing shall move the alarm any more. */
  onLastMoments: () => void;
  /** The alarm waits a moment longer, for what would have kept it off. */
  onDelay: () => void;
  onEnd: () => void;
  onAlarm?: () => void;
}

/**
 * Runs out into an alarm, unless it is started anew in time. Whoever is watched over has 30 seconds to answer a warning:
 * the alarm waits when the phone has slept through a part of them.
 */
export class AlarmTimer {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly time = inject(Time);
  private readonly wakefulness = inject(Wakefulness);
  private readonly end: Countdown;
  private readonly lastMoments: Countdown;
  private isActive = false;
  private delays = 0;

  constructor(private readonly source: Source) {
    this.end = new Countdown(source.timer);
    this.lastMoments = new Countdown(`${source.timer}s`);
  }

  get isRunning(): boolean {
    return this.end.isRunning;
  }

  /** Also after the end. */
  get isInLastMoments(): boolean {
    return !this.lastMoments.isRunning;
  }

  /** What screens show of it; nothing while it does not run. */
  get handle(): NativeTimer | undefined {
    return this.end.timer;
  }

  start(ms: number, options: TimeoutOptions): void {
    this.isActive = true;
    this.delays = 0;
    this.count(ms, options);
  }

  stop(): void {
    this.isActive = false;
    this.end.stop();
    this.lastMoments.stop();
  }

  private count(ms: number, options: TimeoutOptions): void {
    this.end.start(ms, () => this.isTooSoon() || void this.raise(), options);
    // After a sleep both may be due at once, in any order.
    this.lastMoments.start(ms - LAST_MOMENTS_MS, () => this.isTooSoon() || this.source.onLastMoments());
  }

  /** Then it waits for the rest of the warning. */
  private isTooSoon(): boolean {
    const heardSince = Math.max(this.wakefulness.since, this.source.warnedAt());
    const heardMs = Math.max(0, performance.now() - heardSince);
    if (heardMs >= SHORTEST_WARNING_MS || this.delays === MOST_DELAYS) return false;
    this.delays++;
    this.count(WARNING_MS - heardMs, { log: {} });
    this.source.onDelay();
    return true;
  }

  private async raise(): Promise<void> {
    const { name, alarm, onLastMoments, onEnd, onAlarm } = this.source;
    onLastMoments();
    onEnd();
    await this.time.delay(ALARM_AFTER_MS);
    // The guard has just logged out, or has given a sign of life.
    if (!this.isActive || this.isRunning) return;
    onAlarm?.();
    this.hooks.execute(this.hooks.HOOK.ALARM, alarm);
    this.log.file.info(`${name} - executed`);
  }
}
