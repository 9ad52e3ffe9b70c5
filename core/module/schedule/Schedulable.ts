import type { Occurrence } from 'core/module/schedule/Occurrence';
import type { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import { HookService } from 'core/utils/HookService';
import { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import type { ScheduleType } from 'core/utils/timer/ScheduleType';
import { TimerConfig } from 'core/utils/timer/TimerConfig';
import { TimerService } from 'core/utils/timer/TimerService';
import { TimerSnapshot } from 'core/utils/timer/TimerSnapshot';
import { TimerState } from 'core/utils/timer/TimerState';
import { afterReload } from 'core/module/schedule/afterReload';

/** What is due in windows of time. Only the current window has a countdown. */
export abstract class Schedulable extends Model {
  /** When the server told of it: all windows count from here. */
  timestamp!: string;
  /** The current window; after the last one it stays. */
  occurrence?: Occurrence;
  /** That of the latest case. */
  prevOccurrence?: Occurrence;
  /** The current window and those to come. */
  schedule?: Occurrence[];
  /** The group of its countdown. */
  scheduleType?: ScheduleType;
  scheduleRules?: ScheduleRule[];
  /** Not stored. */
  private countdown?: TimerConfig;

  constructor(typeId: number) {
    super(typeId);
    Object.defineProperty(this, 'countdown', { enumerable: false });
  }

  /** Moves on to the window that counts now, and announces it. */
  initTimer(): void {
    if (this.schedule?.length) this.dropUsedWindows();
    if (this.schedule?.length) this.arm(this.schedule[0]);
    // The session may have stored the last window as it was before it was used up.
    else if (this.occurrence?.timer) this.occurrence.timer.state = TimerState.EXPIRED;
    const hooks = service(HookService);
    hooks.execute(hooks.HOOK.TASK_SCHEDULE_UPDATE, this);
  }

  protected override setup(): void {
    this.initTimer();
  }

  protected override onReload(): void {
    afterReload(this);
  }

  private dropUsedWindows(): void {
    const windows = this.schedule!;
    this.prevOccurrence = windows[0];
    const left = windows.filter(isLeft);
    if (this.countdown) service(TimerService).remove(this.countdown.path);
    this.countdown = undefined;
    this.schedule = left.length ? left : undefined;
    if (left.length) this.occurrence = left[0];
    else this.occurrence ??= usedUp(windows);
  }

  private arm(window: Occurrence): void {
    const config = new TimerConfig({
      path: this.scheduleType ? `${this.scheduleType}.${this.$s.h}` : this.$s.h,
      reference: this.timestamp,
      start: { sec: seconds(window.start) },
      end: { sec: seconds(window.end) },
    });
    this.occurrence = window;
    this.countdown = service(TimerService).addTimer(config);
    window.timer = config.snapshot;
    if (config.snapshot.state !== TimerState.EXPIRED) {
      const hooks = service(HookService);
      config.callback.started = () => hooks.execute(hooks.HOOK.TASK_SCHEDULE_UPDATE, this);
      config.callback.ended = () => this.initTimer();
    } else if (this.schedule!.length > 1) {
      // It was over before it could be armed.
      this.dropUsedWindows();
      if (this.schedule) this.arm(this.schedule[0]);
    }
  }
}

function isLeft({ timer, cases, amount = 0 }: Occurrence): boolean {
  return timer?.state !== TimerState.EXPIRED && (!cases || amount > cases.length);
}

/** Whatever others have done counts: a task without a window could be done at any time. */
function usedUp(windows: Occurrence[]): Occurrence | undefined {
  const last = windows.filter(({ cases }) => cases?.length).at(-1);
  if (last) last.timer ??= new TimerSnapshot({ state: TimerState.EXPIRED });
  return last;
}

function seconds(ms = 0): number {
  return Math.round(ms / 1000);
}
