import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { AppStoreUpdateLoader } from 'core/utils/update/AppStoreUpdateLoader';
import { AutoUpdateLoader } from 'core/utils/update/AutoUpdateLoader';
import { ClientStorage } from 'core/utils/update/ClientStorage';
import { VersionService } from 'core/utils/update/VersionService';

declare global {
  interface Window {
    /** Tells the start-up loader that this set of scripts works. */
    BOOTSTRAP_OK?: boolean;
  }
}

const LOCK = 'app-update';
const PROBATION_MS = 500;
const PACKAGE_DELAY_MS = 500;
const SHORT_INTERVAL_MS = 15_000;
const WORKING_INTERVAL_MS = 4 * 60 * 60 * 1000;

/** Its package updater does not work. */
const WITHOUT_UPDATES = '8.15.6';
const FOR_ANDROID_13 = '9.1.5';
const FOR_TEST_CLIENTS = '9.1.5';
const FOR_SIGNED_PACKAGES = '8.9.10';

/** Decides when the app looks for updates, and how new its installation package has to be. */
@Injectable({ providedIn: 'root' })
export class UpdateManager {
  private readonly client = inject(ClientStorage);
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly packages = inject(ApkUpdateLoader);
  private readonly platform = inject(Platform);
  private readonly screens = inject(Screens);
  private readonly scripts = inject(AutoUpdateLoader);
  private readonly states = inject(StateService);
  private readonly store = inject(AppStoreUpdateLoader);
  private readonly time = inject(Time);
  private readonly versions = inject(VersionService);

  get downloading(): boolean {
    return this.scripts.downloading || this.packages.downloading;
  }

  /** The first screen stands in the page, seen or not, and the app still runs a moment later: the start counts as good. */
  async start(): Promise<void> {
    await this.screens.firstScreenDrawn;
    await this.time.delay(PROBATION_MS);
    window.BOOTSTRAP_OK = true;

    const { url, automatic } = this.config.stage.update;
    if (!url || !automatic) return;
    const { RESET_APP, APP_RESUMED } = this.hooks.HOOK;
    this.check(SHORT_INTERVAL_MS);
    this.hooks.register(RESET_APP, () => this.check(SHORT_INTERVAL_MS));
    this.hooks.register(APP_RESUMED, () =>
      this.check(this.states.isLoggedIn() ? WORKING_INTERVAL_MS : SHORT_INTERVAL_MS),
    );
  }

  /** Does nothing when the last check is not yet that long ago. */
  check(intervalMs = 1000): void {
    if (this.platform.isBrowser || this.time.tempLock(LOCK, intervalMs)) return;
    void this.log.file.info('Checking for update');
    this.scripts.check();
    void this.time.delay(PACKAGE_DELAY_MS).then(() => this.checkPackage());
  }

  /** The next check waits its full interval from now. */
  pause(): void {
    this.time.resetLock(LOCK);
    this.time.tempLock(LOCK);
  }

  private checkPackage(): void {
    if (!this.platform.isAndroid || this.versions.baseVersion === WITHOUT_UPDATES) return;
    const minimum = this.minimumVersion();
    if (this.packages.pluginInstalled()) this.packages.check(minimum);
    else this.store.check(minimum);
  }

  private minimumVersion(): string {
    const { minBaseVersion, android } = this.config.stage;
    const client = this.client.get();
    const needed = [minBaseVersion];
    if ((this.platform.majorVersion ?? 0) >= 13) needed.push(FOR_ANDROID_13);
    if (client !== undefined && android.update.testClients.includes(client)) needed.push(FOR_TEST_CLIENTS);
    if (this.versions.isSigned) needed.push(FOR_SIGNED_PACKAGES);
    // A minimum that is no version is never raised.
    return needed.reduce((highest, next) => (_.parseVersion(next)! > _.parseVersion(highest)! ? next : highest));
  }
}

/** Start-up step. */
export function startUpdates(): void {
  void service(UpdateManager).start();
}
