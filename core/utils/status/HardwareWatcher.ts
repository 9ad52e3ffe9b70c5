import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { service } from 'core/utils/service';
import { HardwareActiveTest } from 'core/utils/status/HardwareActiveTest';
import { HardwarePassiveTest } from 'core/utils/status/HardwarePassiveTest';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { HardwareTest, TestValue } from 'core/utils/status/HardwareTest';
import { HardwareTests } from 'core/utils/status/HardwareTests';

type Field = Exclude<TestValue, object>;

/** What `HARDWARE_UPDATE` carries. */
export interface HardwareUpdate {
  /** The changed field, "battery.level". */
  type: string;
  oldValue: Field;
  newValue: Field;
}

/** Keeps the picture of the phone up to date and tells everyone of each change. */
@Injectable({ providedIn: 'root' })
export class HardwareWatcher {
  readonly status = inject(HardwareStatus);
  readonly tests = inject(HardwareTests).groups;
  private readonly groups: Record<string, Record<string, HardwareTest>> = this.tests;
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  /** Still without an answer. Asked again meanwhile, a slow phone would fall further and further behind. */
  private readonly asked = new Set<HardwareActiveTest>();

  init(): void {
    if (this.platform.isBrowser) return;
    const { TICK, APP_RESUMED } = this.hooks.HOOK;
    this.refreshPassiveTests();
    this.hooks.register(TICK, () => this.pass(), { foregroundOnly: true });
    this.hooks.register(APP_RESUMED, () => this.refreshActiveTests());
    this.pass();
  }

  /** Runs every active test at once. */
  refreshActiveTests(): void {
    for (const group of Object.keys(this.tests)) this.markForRun(group);
    this.pass();
  }

  /** Starts the listeners that are switched on and not started yet. */
  refreshPassiveTests(): void {
    for (const [group, member, test] of this.allTests()) {
      if (!(test instanceof HardwarePassiveTest) || test.disabled || test.active) continue;
      test.active = true;
      if (this.isMadeForThisPhone(test)) test.listener?.((value) => this.write(value, test, group, member));
    }
  }

  private pass(): void {
    for (const [group, member, test] of this.allTests()) {
      if (!(test instanceof HardwareActiveTest) || test.disabled || !this.isMadeForThisPhone(test)) continue;
      if (isDue(test) && !this.asked.has(test)) this.run(test, group, member);
    }
  }

  private run(test: HardwareActiveTest, group: string, member: string): void {
    test.refresh = false;
    test.intervalCopy = test.interval;
    const answer = test.test?.();
    if (test.once) test.disabled = true;
    if (answer instanceof Promise) {
      this.asked.add(test);
      const answered = answer.finally(() => this.asked.delete(test));
      answered.then(
        (value) => this.write(value, test, group, member),
        (error: unknown) => {
          // A question that fails is asked again at its next turn. What hardly ever changes has that in an hour or never,
          // and a phone that was only silent would hear no beacons until then.
          if (error !== NO_ANSWER) return;
          test.refresh = true;
          if (test.once) test.disabled = false;
        },
      );
    } else {
      this.write(answer, test, group, member);
    }
  }

  private write(value: TestValue, test: HardwareTest, group: string, member: string): void {
    if (typeof value === 'object') {
      for (const [field, entry] of Object.entries(value)) this.writeField(entry, test, group, field, true);
    } else {
      this.writeField(value, test, group, member, false);
    }
  }

  /** The order matters: whoever hears of a change finds it in the tree. */
  private writeField(reported: Field, test: HardwareTest, group: string, field: string, inRecord: boolean): void {
    const fields = this.status[group as keyof HardwareStatus] as Record<string, Field>;
    const newValue = reported === 'true' ? true : reported === 'false' ? false : reported;
    const oldValue = fields[field];
    if (newValue === oldValue) return;
    if (!Object.hasOwn(fields, field)) {
      this.markForRun(group);
      return;
    }

    fields[field] = newValue;
    const { onChange } = test;
    if (onChange) {
      this.markForRun(group);
      this.announce(() =>
        inRecord ? onChange({ [field]: newValue }, { [field]: oldValue }) : onChange(newValue, oldValue),
      );
    }
    const type = `${group}.${field}`;
    this.log.file.info(`HW: ${type}: ${String(oldValue)} => ${String(newValue)}`);
    const update: HardwareUpdate = { type, oldValue, newValue };
    this.announce(() => this.hooks.execute(this.hooks.HOOK.HARDWARE_UPDATE, update));
  }

  /** A feature that fails at a change must not keep it, and the changes behind it, from everyone else. */
  private announce(tell: () => void): void {
    try {
      tell();
    } catch (error) {
      this.log.error('Announcing a change of the hardware failed', error);
    }
  }

  private markForRun(group: string): void {
    for (const test of Object.values(this.groups[group])) {
      if (test instanceof HardwareActiveTest) test.refresh = true;
    }
  }

  /** In the order of the table. */
  private allTests(): [group: string, member: string, test: HardwareTest][] {
    return Object.entries(this.groups).flatMap(([group, tests]) =>
      Object.entries(tests).map(([member, test]): [string, string, HardwareTest] => [group, member, test]),
    );
  }

  private isMadeForThisPhone(test: HardwareTest): boolean {
    return !(test.androidOnly && !this.platform.isAndroid) && !(test.iosOnly && !this.platform.isIOS);
  }
}

/** Moves the countdown, unless the test runs anyway. */
function isDue(test: HardwareActiveTest): boolean {
  if (test.refresh || test.fastRefreshPace) return true;
  if (test.intervalCopy === undefined) return false;
  return test.intervalCopy-- < 0;
}

/** Start-up step. */
export function startHardwareWatcher(): void {
  const [watcher, hooks] = [service(HardwareWatcher), service(HookService)];
  hooks.register(hooks.HOOK.APP_LOADED, () => watcher.init());
}
