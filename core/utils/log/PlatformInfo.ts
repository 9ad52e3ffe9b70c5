import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Device } from 'core/utils/platform/Device';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { VersionService } from 'core/utils/update/VersionService';

/** The phone and the installed versions in one line, for the log and for reports. */
@Injectable({ providedIn: 'root' })
export class PlatformInfo {
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly time = inject(Time);
  private readonly versions = inject(VersionService);

  /** What is not known yet is left out. */
  getInfo(): string {
    const { platform, manufacturer, model, uuid } = Device;
    const { appVersion, baseVersion } = this.versions;
    return [[platform, this.platform.version], [manufacturer, model], [appVersion], [baseVersion], [uuid]]
      .map((parts) => parts.map((part) => part ?? '').join(' '))
      .join('|');
  }

  /** The version of the package may still be on its way. */
  async logInfo(): Promise<void> {
    await this.time.waitToLoad(this.versions, 'baseVersion').catch(() => undefined);
    this.log.file.quiet(this.getInfo());
  }
}

/** Start-up step. */
export function startPlatformInfo(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.APP_LOADED, () => service(PlatformInfo).logInfo());
}
