import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { ConnectionFailedException, UserCanceledException } from 'core/utils/errors/$error';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Log } from 'core/utils/log/Log';
import { Time } from 'core/utils/time/Time';
import { ApkUpdatePlugin } from 'core/utils/update/ApkUpdatePlugin';
import { ApkUpdatePluginLegacy } from 'core/utils/update/ApkUpdatePluginLegacy';
import { ApkUpdateDialog } from 'core/utils/update/dialog/ApkUpdateDialog';
import { ManifestManager } from 'core/utils/update/ManifestManager';
import type { PackageInfo, PackageProgress, PackageUpdater } from 'core/utils/update/PackageUpdater';
import { StorePage } from 'core/utils/update/StorePage';
import { VersionService } from 'core/utils/update/VersionService';

interface PackageManifest extends PackageInfo {
  /** Takes the place of what the app thinks is needed: the last resort when its own check is broken. */
  minVersion?: string;
}

const SIGNATURE_LIMIT_MS = 5000;
const FAILED = 'Apk update failed';

/** Renews the installation package on Android: by itself when it is too old, or when the user asks for it. */
@Injectable({ providedIn: 'root' })
export class ApkUpdateLoader {
  /** In the background. */
  downloading = false;
  private isChecking = false;
  private isRequested = false;
  private readonly animation = inject(AnimationService);
  private readonly config = inject(Config);
  private readonly dialog = inject(ApkUpdateDialog);
  private readonly locker = inject(AsyncActionLocker);
  private readonly log = inject(Log);
  private readonly manifests = new ManifestManager<PackageManifest>('manifest-apk.json');
  private readonly storePage = inject(StorePage);
  private readonly time = inject(Time);
  private readonly updaters: PackageUpdater[] = [inject(ApkUpdatePlugin), inject(ApkUpdatePluginLegacy)];
  private readonly versions = inject(VersionService);

  /** Packages from a store have none. */
  pluginInstalled(): boolean {
    return !!this.updater;
  }

  /** Has the package ready when the installed one is older than the minimum, and offers it when nobody is logged in. */
  check(minimum: string): void {
    if (this.updater && !this.isChecking && !this.isRequested) void this.prepare(this.updater, minimum);
  }

  /** For the user who wants the current package now. */
  download(): void {
    if (!this.updater) this.storePage.open();
    else if (!this.isRequested) void this.fetchForUser(this.updater);
  }

  /** Hands the downloaded package to the phone's installer. */
  async install(): Promise<void> {
    await this.updater?.install();
  }

  private get updater(): PackageUpdater | undefined {
    return this.updaters.find((updater) => updater.isInstalled());
  }

  private async prepare(updater: PackageUpdater, minimum: string): Promise<void> {
    this.isChecking = true;
    try {
      const folder = await this.findServer();
      if (!folder) return;
      const { minVersion = minimum, version } = await this.readManifest(folder);
      // A package that is no newer would be offered for ever.
      if ([minVersion, version].some((needed) => this.versions.isBaseVersionAtLeast(needed))) return;
      void this.log.file.info(`Fetching apk: ${version}`);
      if (!(await updater.isDownloaded(version, folder))) {
        this.downloading = true;
        await updater.download(folder);
      }
      void this.log.file.info('Apk is ready to install.');
      this.dialog.open({ version, install: () => this.startInstaller() });
    } catch (error) {
      void this.log.warn(FAILED, error);
    } finally {
      this.isChecking = this.downloading = false;
    }
  }

  /** The dialog stays open, with help for whoever sees no installer. */
  private startInstaller(): void {
    this.install().catch((error: unknown) => void this.log.warn(FAILED, error));
  }

  private async fetchForUser(updater: PackageUpdater): Promise<void> {
    const stop = () => void updater.stop().catch(() => undefined); // mostly there is nothing to stop
    this.isRequested = true;
    void this.log.file.debug('Starting apk update.');
    stop();
    try {
      await this.locker.load((canceller) => this.fetchAndInstall(updater, canceller), { stopProgressOnSuccess: true });
    } catch {
      // The locker has told the user.
    } finally {
      stop();
      this.isRequested = false;
    }
  }

  private async fetchAndInstall(updater: PackageUpdater, canceller: Promise<void>): Promise<void> {
    const aborted = canceller.then(() => Promise.reject(new UserCanceledException()));
    /** No further step begins after an abort. */
    const step = <T>(work: Promise<T>): Promise<T> => Promise.race([work, aborted]);
    try {
      const folder = await step(this.findServer());
      if (!folder) throw new Error('There is no package server');
      const { version } = await step(this.readManifest(folder));
      if (!(await step(updater.isDownloaded(version, folder)))) {
        await step(updater.download(folder, (progress) => this.show(progress)));
      }
      await step(updater.install());
    } catch (error) {
      if (error instanceof UserCanceledException) throw error;
      void this.log.warn(FAILED, error);
      throw new ConnectionFailedException();
    }
  }

  private show({ percent, written, total }: PackageProgress): void {
    this.animation.changeTitle('DOWNLOADING_UPDATE');
    const [done, all] = [written, total].map((bytes) => _.humanReadableSize(bytes));
    this.animation.showProgress({ done, total: all, percent: Math.round(percent) });
  }

  /** A phone takes only packages with the signature of the installed one. */
  private async findServer(): Promise<string | undefined> {
    await this.time.wait(() => this.versions.isSigned !== undefined, SIGNATURE_LIMIT_MS).catch(() => undefined);
    const { url, signed } = this.config.stage.android.update;
    return this.versions.isSigned ? signed.url : url;
  }

  private async readManifest(folder: string): Promise<{ version: string; minVersion?: string }> {
    const { app, minVersion } = await this.manifests.download(`${folder}Quillmaren.json`);
    const version = app?.version?.name;
    if (!version) throw new Error('The package has no version');
    return { version, minVersion };
  }
}
