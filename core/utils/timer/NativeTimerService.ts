import { Injectable, NgZone, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { DurationFormat } from 'core/utils/dateUtils/DurationFormat';
import { IsNilException } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { NativeTimer } from 'core/utils/timer/NativeTimer';
import { OneShot } from 'core/utils/timer/OneShot';
import { ScheduleType } from 'core/utils/timer/ScheduleType';
import { TimerCallbacks, TimerConfig } from 'core/utils/timer/TimerConfig';
import { TimerPlugin } from 'core/utils/timer/TimerPlugin';
import { TimerService } from 'core/utils/timer/TimerService';

export interface TimeoutOptions {
  /** Logs the new timer; `bulk` for timers that are set all the time. */
  log?: { bulk?: boolean };
  /** Of the countdown that shows the rest of the time, only while the app is in the foreground. */
  customCallbacks?: TimerCallbacks;
}

const SECOND_MS = 1000;
/** So long may the phone's heartbeat be silent before the page's own takes its place. */
const LONGEST_SILENCE_MS = 2500;

/** The heartbeat of the app, and named timeouts; both go on while the app is in the background. */
@Injectable({ providedIn: 'root' })
export class NativeTimerService {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly plugin = inject(TimerPlugin);
  private readonly timers = inject(TimerService);
  private readonly zone = inject(NgZone);
  private readonly timeouts = new Map<string, OneShot>();
  private count = 0;
  private pageHeartbeat?: ReturnType<typeof setInterval>;
  /** When the phone's heartbeat was last heard; nothing while the page's own beats. */
  private heardAt?: number;

  /** Cancels all timeouts and starts the heartbeat anew. The ticks count on. */
  async init(): Promise<void> {
    for (const timeout of this.timeouts.values()) timeout.cancel();
    this.timeouts.clear();
    this.timers.remove(ScheduleType.NATIVE_TIMER);
    this.startPageHeartbeat();
    if (this.platform.isBrowser) return;
    this.heardAt = performance.now();
    try {
      await this.plugin.removeAll().catch(() => undefined); // the heartbeat starts whatever became of the old timers
      await this.plugin.addInterval(SECOND_MS, 'TICK', () => {
        this.heardAt = performance.now();
        this.beat();
      });
    } catch (failure) {
      this.trustPage(failure);
    }
  }

  /** Calls back once, `ms` from now, also in the background. Replaces a timeout of the same name. Never fails. */
  timeout(callback: () => unknown, ms: number, name: string, options: TimeoutOptions = {}): Promise<NativeTimer> {
    if (!name) throw new IsNilException('Timer name is required');
    const config = new TimerConfig({
      path: `${ScheduleType.NATIVE_TIMER}.${name}`,
      end: { sec: _.milliSecondsToSeconds(ms) },
      callback: options.customCallbacks,
    });
    const timeout = this.arm(callback, ms, name);
    this.zone.runGuarded(() => this.timers.addTimer(config));
    if (options.log) this.logTimer(name, config, options.log);
    return Promise.resolve().then(() => {
      timeout.runIfDue();
      return new NativeTimer({ id: name, details: config.snapshot });
    });
  }

  /** Succeeds also when there is no timeout of that name. */
  cancel(name: string): Promise<void> {
    this.timeouts.get(name)?.cancel();
    this.timeouts.delete(name);
    this.timers.remove(`${ScheduleType.NATIVE_TIMER}.${name}`);
    this.plugin.removeTimer(name).catch(() => undefined); // what still ticks is ignored
    return Promise.resolve();
  }

  /** Nobody waits for the phone's timer: until it runs, and when it never does, the page's own one stands in. */
  private arm(callback: () => unknown, ms: number, name: string): OneShot {
    this.timeouts.get(name)?.cancel();
    const timeout = new OneShot(ms, () => {
      // Frees the name first: the callback may set a new timeout of the same name.
      this.timeouts.delete(name);
      // Whatever the phone's clock says: the countdown is over.
      this.timers.remove(`${ScheduleType.NATIVE_TIMER}.${name}`);
      this.plugin.removeTimer(name).catch(() => undefined);
      this.zone.runGuarded(callback);
    });
    this.timeouts.set(name, timeout);
    this.plugin.addTimer(ms, name, () => timeout.run()).catch(() => undefined);
    return timeout;
  }

  /** In a browser the only heartbeat. On a phone it listens, and beats when the phone's own one has gone silent. */
  private startPageHeartbeat(): void {
    clearInterval(this.pageHeartbeat);
    this.heardAt = undefined;
    this.pageHeartbeat = this.zone.runOutsideAngular(() => setInterval(() => this.checkHeartbeat(), SECOND_MS));
  }

  private checkHeartbeat(): void {
    if (this.heardAt !== undefined) {
      if (performance.now() - this.heardAt < LONGEST_SILENCE_MS) return;
      this.trustPage('Silent');
    }
    this.zone.run(() => this.beat());
  }

  private trustPage(reason: unknown): void {
    this.heardAt = undefined;
    this.log.warn("The phone's heartbeat fails, the page's own takes its place", reason);
  }

  private beat(): void {
    this.hooks.execute(this.hooks.HOOK.TICK, this.count++);
    for (const timeout of [...this.timeouts.values()]) timeout.runIfDue();
  }

  private logTimer(name: string, { end, snapshot }: TimerConfig, { bulk }: { bulk?: boolean }): void {
    if (bulk) {
      this.log.file.bulk('Timer', name);
      return;
    }
    const endsAt = _.timeString(Date.now() + end.sec * SECOND_MS);
    const duration = service(DurationFormat).humanize(snapshot.display.ms);
    this.log.file.info(`NT - ${endsAt} | ${duration} | ${name}`);
  }
}

/** Start-up step. */
export function restartHeartbeatOnReset(): void {
  const [hooks, timers] = [service(HookService), service(NativeTimerService)];
  hooks.register(hooks.HOOK.RESET_APP, () => void timers.init());
}
