import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { FileSystem } from 'core/utils/files/FileSystem';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { ReloadService } from 'core/utils/ReloadService';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { ManifestManager } from 'core/utils/update/ManifestManager';
import { NewSet, SET_FOLDER } from 'core/utils/update/NewSet';
import { QuietReload } from 'core/utils/update/QuietReload';
import {
  PACKAGE_ROOT,
  type StartupManifest,
  checkSet,
  filesOf,
  hasFailedLately,
  storeManifest,
  storedManifest,
} from 'core/utils/update/StartupManifest';

const STORAGE_PAUSE_MS = 50;
/** Older web views write the local storage late, and would start with the old manifest. */
const SLOW_STORAGE_PAUSE_MS = 1500;
const FIRST_WITH_QUICK_STORAGE = 7;

/**
 * Keeps the app's scripts and styles current: puts a complete new set beside the one in use, and has the app start from
 * it when nobody is held up. Until then nothing changes, whatever goes wrong.
 */
@Injectable({ providedIn: 'root' })
export class AutoUpdateLoader {
  downloading = false;
  private isRunning = false;
  private readonly config = inject(Config);
  private readonly files = inject(FileSystem);
  private readonly log = inject(Log);
  private readonly manifests = new ManifestManager<StartupManifest>('manifest.json');
  private readonly platform = inject(Platform);
  private readonly quietReload = inject(QuietReload);
  private readonly reloads = inject(ReloadService);
  private readonly session = inject(SessionIndexedStorage);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);

  check(): void {
    if (!this.isRunning) void this.run();
  }

  private async run(): Promise<void> {
    this.isRunning = true;
    try {
      if (await this.update()) await this.startNewSet();
    } catch (error) {
      void this.log.warn('Update failed', error);
    } finally {
      this.isRunning = this.downloading = false;
    }
  }

  /** Tells whether there is a new set for the next start. */
  private async update(): Promise<boolean> {
    const { url } = this.config.stage.update;
    if (!url) return false;
    const [used, remote] = await Promise.all([this.readUsed(), this.manifests.download(`${url}manifest.json`)]);
    const versions = new Map(filesOf(used).map(({ filename, version }) => [filename, version]));
    const isSame = filesOf(remote).every(({ filename, version }) => versions.get(filename) === version);
    if (isSame || hasFailedLately(remote)) return false;

    checkSet(remote);
    await this.removeOldSets(used);
    const set = new NewSet(url);
    try {
      await this.fill(set, remote, used.root, versions);
      storeManifest({ ...remote, name: set.name, root: set.root });
    } catch (error) {
      await set.remove(); // or a phone with a bad connection fills up
      throw error;
    }
    return true;
  }

  private async fill(
    set: NewSet,
    remote: StartupManifest,
    usedRoot: string,
    versions: Map<string, string>,
  ): Promise<void> {
    const missing = [];
    for (const file of filesOf(remote)) {
      const isUnchanged = versions.get(file.filename) === file.version;
      if (!isUnchanged || !(await set.copy(file, usedRoot))) missing.push(file);
    }
    this.downloading = true;
    for (const file of missing) {
      void this.log.file.info(`File needs an update: ${file.filename}`);
      if (this.config.stage.debug) this.toasts.showShortToast(`Update "${file.filename}"`);
      await set.download(file);
    }
    await set.removeArchives();
  }

  private async readUsed(): Promise<StartupManifest & { root: string }> {
    const stored = storedManifest();
    if (stored?.root && stored.root !== PACKAGE_ROOT) return { ...stored, root: stored.root };
    // The stored copy may be that of a package that was replaced since.
    const root = this.files.getNativeAppDirectory();
    return { ...((await this.files.readJSON(`${root}manifest.json`)) as StartupManifest), root };
  }

  /** Also what is left of updates that were cut off. */
  private async removeOldSets({ name }: StartupManifest): Promise<void> {
    for (const folder of ['dataDirectory', 'cacheDirectory'] as const) {
      const path = this.files.getStandardDirectory(folder)!;
      for (const entry of await this.files.listFiles(path)) {
        if (!entry.name.includes(SET_FOLDER) || entry.name === name || isLoaded(entry.name)) continue;
        await this.files.removeDirectory(`${path}${entry.name}`).catch(() => undefined); // next time, then
      }
    }
  }

  private async startNewSet(): Promise<void> {
    const isSlow = this.platform.isAndroid && (this.platform.majorVersion ?? 0) < FIRST_WITH_QUICK_STORAGE;
    await this.time.delay(isSlow ? SLOW_STORAGE_PAUSE_MS : STORAGE_PAUSE_MS);
    if (!this.config.stage.dev.update.immediateReload) return this.quietReload.plan('INSTALLING_UPDATE');
    // The way leads over the login screen, where the session would be deleted.
    await this.session.close();
    this.reloads.reload('INSTALLING_UPDATE');
  }
}

/** The page still runs from this folder, also when a newer set waits for the next start. */
function isLoaded(folder: string): boolean {
  return [...document.scripts].some(({ src }) => src.includes(`/${folder}/`));
}
