/*
 * Stores the camera settings per user; they may be partial, since CameraSettingsDAO lays them over
 * its defaults.
 */
import { Injectable } from '@angular/core';
import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';
import { CameraSettings } from 'core/utils/tokens/CAMERA_SETTINGS';

@Injectable({ providedIn: 'root' })
export class CameraSettingsStorage extends LocalStorageUser<Partial<CameraSettings>> {
  constructor() {
    super('camera_options');
  }
}
