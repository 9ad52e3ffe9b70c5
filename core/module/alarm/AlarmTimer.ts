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

interface Source {
  /** Of the phone's timer. */
  timer: string;
  /** In the log. */
  name: string;
  alarm: Alarm;
  /** Nothing shall move the alarm any more. */
  onLastMoments: () => void;
  onEnd: () => void;
}

/** Runs out into an alarm, unless it is started anew in time. */
export class AlarmTimer {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly time = inject(Time);
  private readonly end: Countdown;
  private readonly lastMoments: Countdown;
  private isActive = false;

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
    this.end.start(ms, () => void this.raise(), options);
    this.lastMoments.start(ms - LAST_MOMENTS_MS, this.source.onLastMoments);
  }

  stop(): void {
    this.isActive = false;
    this.end.stop();
    this.lastMoments.stop();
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
