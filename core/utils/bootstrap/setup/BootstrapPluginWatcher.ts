import { checkGroup } from 'core/utils/bootstrap/setup/checkGroup';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';

interface WatchOptions {
  /** Before the first pass, in ms. */
  delay?: number;
  /** Told after the first pass, and whenever another number of groups fails: true when none does. */
  onChange?: (allPass: boolean) => void;
}

const DELAY_MS = 100;

/** Checks every second, while the user looks at the app, whether the phone is set up for some features. */
export class BootstrapPluginWatcher {
  /** Of the latest pass, in the order of the groups. */
  failedGroups: DependencyGroup[] = [];
  private hasPassed = false;
  private isStopped = false;
  private clean: (() => void)[] = [];

  /** A function is asked at the first pass: what the phone has may not be known before. */
  constructor(private groups?: DependencyGroup[] | (() => DependencyGroup[])) {}

  start({ delay, onChange }: WatchOptions = {}): () => void {
    const hooks = service(HookService);
    const begin = () => {
      const pass = () => void this.check(onChange);
      this.clean.push(hooks.register(hooks.HOOK.TICK, pass, { foregroundOnly: true }));
      pass();
    };
    const timer = setTimeout(begin, delay || DELAY_MS);
    this.clean.push(
      hooks.register(hooks.HOOK.RESET_APP, () => this.stop()),
      () => clearTimeout(timer),
    );
    return () => this.stop();
  }

  stop(): void {
    this.isStopped = true;
    for (const step of this.clean.splice(0)) step();
  }

  async check(onChange?: WatchOptions['onChange']): Promise<void> {
    const platform = service(Platform);
    if (typeof this.groups === 'function') this.groups = this.groups();
    if (!this.groups || platform.isBrowser) {
      onChange?.(true);
      this.stop();
      return;
    }
    const failed: DependencyGroup[] = [];
    try {
      for (const group of this.groups) await checkGroup(group, platform, () => failed.push(group));
    } catch (error) {
      service(Log).error('Dependency check failed', error);
    }
    if (this.isStopped) return; // its user may have logged out
    // As of now: on a slow phone the next pass may have begun before this one is over.
    const failedBefore = this.failedGroups.length;
    this.failedGroups = failed;
    if (!this.hasPassed || failed.length !== failedBefore) onChange?.(!failed.length);
    this.hasPassed = true;
  }
}
