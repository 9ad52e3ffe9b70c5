import { checkGroup } from 'core/utils/bootstrap/setup/checkGroup';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import type { SetupNoticeParams } from 'core/utils/bootstrap/setup/SetupNotice';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { SETUP_NOTICE } from 'core/utils/tokens/SETUP_NOTICE';

interface WatchOptions {
  /** Before the first pass, in ms. */
  delay?: number;
  /** Told after the first pass, and whenever another number of groups fails: true when none does. */
  onChange?: (allPass: boolean) => void;
}

const DELAY_MS = 100;
const NOTICE = 'BootstrapPluginModal';

/** Checks every second, while the user looks at the app, whether the phone is set up for some features. */
export class BootstrapPluginWatcher {
  /** Of the latest pass, in the order of the groups. */
  failedGroups: DependencyGroup[] = [];
  private hasPassed = false;
  private isChecking = false;
  private isStopped = false;
  private hasNotice = false;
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
      () => this.closeNotice(),
    );
    return () => this.stop();
  }

  stop(): void {
    this.isStopped = true;
    for (const step of this.clean.splice(0)) step();
  }

  /** Shows what fails by now, or only the group of this name. To be called again: it ends when nothing fails any more. */
  notifyUser(groupFilter?: string, onClose?: () => void): void {
    const fails = this.failedGroups.some(({ name }) => !groupFilter || name === groupFilter);
    if (!fails) return this.closeNotice();
    if (this.hasNotice) return;
    this.hasNotice = true;
    void service(ModalService).create<SetupNoticeParams>({
      component: service(SETUP_NOTICE),
      name: NOTICE,
      scopeParams: { watcher: this, groupFilter },
      fitContent: true,
      backdropClickToClose: false,
      fnOnClose: () => {
        this.hasNotice = false;
        onClose?.();
      },
    });
  }

  private closeNotice(): void {
    if (this.hasNotice) service(ModalService).close({ name: NOTICE });
  }

  async check(onChange?: WatchOptions['onChange']): Promise<void> {
    if (this.isChecking) return; // a slow phone has yet to answer the questions of the last pass
    const platform = service(Platform);
    if (typeof this.groups === 'function') this.groups = this.groups();
    if (!this.groups || platform.isBrowser) {
      onChange?.(true);
      this.stop();
      return;
    }
    const failed: DependencyGroup[] = [];
    this.isChecking = true;
    for (const group of this.groups) if (!(await checkGroup(group, platform))) failed.push(group);
    this.isChecking = false;
    if (this.isStopped) return; // its user may have logged out
    const failedBefore = this.failedGroups.length;
    this.failedGroups = failed;
    if (!this.hasPassed || failed.length !== failedBefore) onChange?.(!failed.length);
    this.hasPassed = true;
  }
}
