import { Injectable, inject } from '@angular/core';
import { CameraSettingsStorage } from 'core/module/settings/CameraSettingsStorage';
import { Log } from 'core/utils/log/Log';
import { Time } from 'core/utils/time/Time';
import { CameraSettings } from 'core/utils/tokens/CAMERA_SETTINGS';
import { VersionService } from 'core/utils/update/VersionService';

const DEFAULTS: Readonly<CameraSettings> = {
  bCorrectRotation: true,
  bSaveToStorage: false,
  bAllowEdit: false,
  bCompress: true,
  nQuality: 50,
};

/** From this package on the camera has no editing step that works. */
const WITHOUT_EDITING = '8.13.0';
const DAY_MS = 86_400_000;

/** The camera settings of the user who is logged in. */
@Injectable({ providedIn: 'root' })
export class CameraSettingsDAO {
  private readonly log = inject(Log);
  private readonly storage = inject(CameraSettingsStorage);
  private readonly time = inject(Time);
  private readonly versions = inject(VersionService);

  get canEditPictures(): boolean {
    return !this.versions.isBaseVersionAtLeast(WITHOUT_EDITING);
  }

  getDefaultSettings(): CameraSettings {
    return { ...DEFAULTS };
  }

  /** A fresh copy at every call. */
  load(): CameraSettings {
    const stored = this.storage.get();
    if (!stored) return this.getDefaultSettings();
    const settings = { ...DEFAULTS, ...stored };
    if (!this.canEditPictures) settings.bAllowEdit = false;
    settings.nQuality = Math.trunc(Number(settings.nQuality)); // Older versions stored it as a text.
    if (!this.time.tempLock('cam-settings', DAY_MS)) this.log.file.debug('Camera settings', settings);
    return settings;
  }

  save(settings: CameraSettings): void {
    this.storage.set(settings);
    this.log.file.quiet('Camera settings', settings);
  }
}
