/*
 * Gathers what is known of the phone in the shared `Device` object. Once the platform is ready,
 * the values of `window.device` go in, developer values may replace some of them, and the model
 * name and screen size follow. The app's own versions are awaited separately, so readers must
 * expect them to be unset at first.
 */
import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { Device } from 'core/utils/platform/Device';
import { IPhones } from 'core/utils/platform/IPhones';
import { Platform } from 'core/utils/platform/Platform';
import { optionalService, service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { InstalledVersions, VERSIONS } from 'core/utils/tokens/VERSIONS';

/** Fills the shared record `Device`. */
@Injectable({ providedIn: 'root' })
export class DeviceConfigurator {
  private readonly platform = inject(Platform);
  private readonly config = inject(Config);
  private readonly time = inject(Time);

  /** Runs once, when the phone is ready. */
  populate(): void {
    // Where `window.device` is missing, the empty object makes each of these fields undefined,
    // which also clears what an earlier run had set.
    const { isVirtual, manufacturer, model, platform, serial, uuid, version, cordova } = window.device ?? {};
    Object.assign(Device, { isVirtual, manufacturer, model, platform, serial, uuid });
    Object.assign(Device.installedVersion, { platform: version, cordova });
    this.applyDeveloperValues();

    // This comes after the developer values, so a mocked model code is looked up too. `iPhone14,5`
    // becomes `iPhone 13`; a code without an entry stays as it is.
    if (Device.platform === 'iOS') Device.model = IPhones[Device.model ?? ''] ?? Device.model;
    // CSS pixels times the pixel ratio, for example 390 × 3 = 1170; a fractional ratio makes the
    // rounding necessary.
    Device.screen.width = Math.round(screen.width * devicePixelRatio);
    Device.screen.height = Math.round(screen.height * devicePixelRatio);

    const versions = optionalService(VERSIONS);
    if (!versions) return;
    void this.takeVersion('js', versions, 'appVersion');
    void this.takeVersion('base', versions, 'baseVersion');
  }

  private applyDeveloperValues(): void {
    const { uuid, imei, model, manufacturer, overwriteOnDevice } = this.config.stage.dev.mock.device;
    // Leaving here also skips the substitute uuid below: a phone that reports none keeps it
    // undefined.
    if (!this.platform.isBrowser && !overwriteOnDevice) return;
    if (uuid) Device.uuid = uuid;
    if (imei) Device.imei = imei;
    // Model and manufacturer change together, so a mocked model never keeps the real phone's
    // manufacturer.
    if (model) Object.assign(Device, { model, manufacturer: manufacturer || undefined });
    Device.uuid ||= 'Browser-UUID';
  }

  /** A version that does not become known in time stays unset. */
  private takeVersion(key: 'js' | 'base', versions: InstalledVersions, source: keyof InstalledVersions): Promise<void> {
    return this.time.waitToLoad(versions, source).then(() => {
      // Read only after the wait, because the value may not have been there when the method was
      // called.
      Device.installedVersion[key] = versions[source];
    }, _.emptyFn);
  }
}

/** Start-up step. */
export function populateDevice(): void {
  service(Platform).onReady(() => service(DeviceConfigurator).populate());
}
