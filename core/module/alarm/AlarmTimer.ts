import { inject } from '@angular/core';
import type { Alarm } from 'core/module/alarm/Alarm';
import { Countdown } from 'core/module/alarm/Countdown';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Time } from 'core/utils/time/Time';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import type { TimeoutOptions } from 'core/utils/timer/NativeTimerService';

const LAST_MOMENTS_MS = 3000;
/** The warning has to be gone. */
const ALARM_AFTER_MS = 500;
/** So late comes only an end that was due while the phone slept. */
const OVERSLEPT_MS = 2000;
const LAST_CHANCE_MS = 30_000;

interface Source {
  /** Of the phone's timer. */
  timer: string;
  /** In the log. */
  name: string;
  alarm: Alarm;
  /** Nothing shall move the alarm any more. */
  onLastMoments: () => void;
  /** The end comes out of the blue: the alarm waits a moment longer, for what would have kept it off. */
  onLastChance: () => void;
  /** Whether something has told that it is near; by default only a sleep keeps the phone from that. */
  isExpected?: () => boolean;
  onEnd: () => void;
}

/**
 * Runs out into an alarm, unless it is started anew in time. A phone that has slept until the end has warned nobody and
 * has read no answer: then there is a last chance.
 */
export class AlarmTimer {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly time = inject(Time);
  private readonly end: Countdown;
  private readonly lastMoments: Countdown;
  private isActive = false;
  private isLastChance = false;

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
    this.isLastChance = false;
    this.count(ms, options);
  }

  stop(): void {
    this.isActive = false;
    this.end.stop();
    this.lastMoments.stop();
  }

  private count(ms: number, options: TimeoutOptions): void {
    const dueAt = performance.now() + ms;
    this.end.start(ms, () => this.finish(performance.now() - dueAt), options);
    this.lastMoments.start(ms - LAST_MOMENTS_MS, this.source.onLastMoments);
  }

  private finish(lateMs: number): void {
    const isExpected = lateMs < OVERSLEPT_MS && (this.source.isExpected?.() ?? true);
    if (isExpected || this.isLastChance) return void this.raise();
    this.isLastChance = true;
    this.count(LAST_CHANCE_MS, { log: {} });
    this.source.onLastChance();
  }

  private async raise(): Promise<void> {
    const { name, alarm, onLastMoments, onEnd } = this.source;
    onLastMoments(); // after a sleep both may be due at once
    onEnd();
    await this.time.delay(ALARM_AFTER_MS);
    if (!this.isActive) return; // the guard has just logged out
    this.hooks.execute(this.hooks.HOOK.ALARM, alarm);
    this.log.file.info(`${name} - executed`);
  }
}
