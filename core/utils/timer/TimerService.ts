import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Thresholds, TimerConfig } from 'core/utils/timer/TimerConfig';
import { TimerState } from 'core/utils/timer/TimerState';

type Group = Map<string, TimerConfig>;

/**
 * All countdowns of the app. Every one is reckoned anew from the clock once a second while the app is in the
 * foreground, so it is right again at the first tick after the phone has slept.
 */
@Injectable({ providedIn: 'root' })
export class TimerService {
  readonly STATE = TimerState;
  private readonly log = inject(Log);
  private readonly config = inject(Config);
  private readonly registry = new Map<string, TimerConfig | Group>();
  private loggedCount = 0;
  private isGathering = false;

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.TICK, () => this.tick(), { foregroundOnly: true });
  }

  /** Replaces what is at the config's path. Callbacks that are due run before this returns. */
  addTimer(config: TimerConfig): TimerConfig {
    const [first, second] = segments(config.path);
    if (second === undefined) {
      this.registry.set(first, config);
    } else {
      const entry = this.registry.get(first);
      const group = entry instanceof Map ? entry : new Map<string, TimerConfig>();
      this.registry.set(first, group.set(second, config));
    }
    this.update(config);
    if (!this.isGathering) this.tick();
    return config;
  }

  /** For many countdowns at once: the others are reckoned anew only after the last one was added. */
  together(add: () => void): void {
    const isOutermost = !this.isGathering;
    this.gather(add);
    if (isOutermost) this.tick();
  }

  getTimers(): TimerConfig[] {
    return [...this.registry.values()].flatMap(configsOf);
  }

  /** Ends a countdown, or all of a group, without callbacks. */
  remove(path: string): void {
    const [first, second] = segments(path);
    const entry = this.registry.get(first);
    if (second === undefined) {
      this.registry.delete(first);
      for (const config of configsOf(entry)) config.snapshot.state = TimerState.EXPIRED;
    } else if (entry instanceof Map) {
      for (const config of configsOf(entry.get(second))) config.snapshot.state = TimerState.EXPIRED;
      entry.delete(second);
    }
  }

  /** Reckons everything anew; also for whoever needs fresh values in the background. */
  tick(): void {
    // Whoever moves on to his next countdown now need not have all the others reckoned once more.
    this.gather(() => {
      for (const entry of this.registry.values()) {
        try {
          if (entry instanceof Map) entry.forEach((config) => this.update(config));
          else this.update(entry);
        } catch (failure) {
          this.log.warn('TS - can not update Timer', failure);
        }
      }
    });
    if (this.config.stage.debug) this.logCount();
  }

  private gather(work: () => void): void {
    const wasGathering = this.isGathering;
    this.isGathering = true;
    try {
      work();
    } finally {
      this.isGathering = wasGathering;
    }
  }

  private update(config: TimerConfig): void {
    const { start, end, snapshot, callback } = config;
    const elapsed = _.milliSecondsToSeconds(Date.now() - config.reference);
    start.sec = start.reference - elapsed;
    end.sec = end.reference - elapsed;

    const before = snapshot.state;
    if (start.sec > 0) {
      snapshot.state = TimerState.NOT_STARTED;
      snapshot.display.ms = start.sec * 1000;
    } else if (end.sec > 0) {
      snapshot.state = TimerState.STARTED;
      snapshot.display.ms = end.sec * 1000;
    } else {
      snapshot.state = TimerState.EXPIRED;
    }
    if (snapshot.state !== before) this.announce(config);
    passThresholds(callback.starts?.in, start.sec, config);
    passThresholds(callback.ends?.in, end.sec, config);
  }

  /** A window that was slept through ends without ever having started. */
  private announce(config: TimerConfig): void {
    const { callback, snapshot } = config;
    if (snapshot.state === TimerState.STARTED) {
      callback.started?.(config);
      callback.started = undefined;
    } else if (snapshot.state === TimerState.EXPIRED) {
      this.remove(config.path);
      callback.ended?.(config);
      callback.ended = undefined;
    }
  }

  private logCount(): void {
    const count = this.getTimers().length;
    if (count === this.loggedCount) return;
    this.loggedCount = count;
    this.log.info(`Timer size: ${count}`, this.registry);
  }
}

/** Only the first point counts: what comes behind it may be any name. */
function segments(path: string): [string, string?] {
  const point = path.indexOf('.');
  return point < 0 ? [path] : [path.slice(0, point), path.slice(point + 1)];
}

function configsOf(entry: TimerConfig | Group | undefined): TimerConfig[] {
  if (!entry) return [];
  return entry instanceof Map ? [...entry.values()] : [entry];
}

function passThresholds(thresholds: Thresholds = {}, remaining: number, { snapshot }: TimerConfig): void {
  for (const [sec, callback] of Object.entries(thresholds)) {
    if (remaining >= Number(sec)) continue;
    // Taken out before the call, because the callback may start a pass itself. One that fails gets another try.
    delete thresholds[Number(sec)];
    try {
      callback(snapshot);
    } catch (failure) {
      thresholds[Number(sec)] = callback;
      throw failure;
    }
  }
}
