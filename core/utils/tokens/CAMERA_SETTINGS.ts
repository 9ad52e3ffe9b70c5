import { InjectionToken } from '@angular/core';

/** How a user wants pictures to be taken. */
export interface CameraSettings {
  bCorrectRotation: boolean;
  /** Into the phone's photo album as well. */
  bSaveToStorage: boolean;
  bAllowEdit: boolean;
  bCompress: boolean;
  /** In percent; only for compressed pictures. */
  nQuality: number;
}

export const CAMERA_SETTINGS = new InjectionToken<{ load(): CameraSettings }>('camera settings');
