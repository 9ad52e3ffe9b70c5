import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { PACKAGE_ROOT, type StartupManifest, storedManifest } from 'core/utils/update/StartupManifest';

const NOT_SET = 'NOT_SET';

/** Which versions are installed: that of the package, and that of the scripts, which an update can make newer. */
@Injectable({ providedIn: 'root' })
export class VersionService {
  baseVersion?: string;
  appVersion?: string;
  isSigned?: boolean;
  private readonly config = inject(Config);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);

  refresh(): void {
    const base = this.readBaseVersion();
    void base.then((version) => (this.baseVersion = version ?? this.baseVersion));
    void this.readAppVersion(base).then((version) => (this.appVersion = version ?? this.appVersion));
  }

  isBaseVersionAtLeast(version: string): boolean {
    return isAtLeast(this.baseVersion, version);
  }

  isAppVersionAtLeast(version: string): boolean {
    return isAtLeast(this.appVersion, version);
  }

  private async readBaseVersion(): Promise<string | undefined> {
    if (this.isMocked()) {
      this.isSigned = false;
      return this.config.stage.dev.mock.version.base || NOT_SET;
    }
    try {
      const manifest = (await (await fetch('manifest.json')).json()) as StartupManifest;
      this.isSigned = _.toBoolean(manifest.isSigned);
      return manifest.versionReadable;
    } catch (error) {
      this.log.error('The packaged manifest cannot be read', error);
      return undefined;
    }
  }

  /** Without an update the scripts are those of the package. */
  private async readAppVersion(base: Promise<string | undefined>): Promise<string | undefined> {
    if (this.isMocked()) return this.config.stage.dev.mock.version.app || NOT_SET;
    const stored = storedManifest();
    // The stored copy may be that of a package that was replaced since.
    return stored?.root === PACKAGE_ROOT ? base : (stored?.versionReadable ?? base);
  }

  private isMocked(): boolean {
    return this.platform.isBrowser || this.config.stage.dev.mock.version.overwriteOnDevice;
  }
}

/** False as long as one of them is no version number, such as "NOT_SET". */
function isAtLeast(installed: string | undefined, wanted: string): boolean {
  const [have = NaN, want = NaN] = [_.parseVersion(installed), _.parseVersion(wanted)];
  return want <= have;
}

/** Start-up step. A page's first request takes longer than any other step, so the first screen is built before. */
export function startVersions(): void {
  service(Platform).onReady(async () => {
    await service(Time).delay();
    service(VersionService).refresh();
  });
}
