import { InjectionToken } from '@angular/core';

/** What the utils read of the server's settings for this phone; nothing before a login has loaded them. */
export interface DeviceSettingsView {
  /** The server asks for a feedback with the log. */
  feedbackRequested?: boolean;
  /** How often the phone tells where it is; not at all without an interval. */
  gps?: { intervalInMs?: number };
  /** How a lone worker is protected. */
  alarmprofile?: { timeAlarm?: { tilAlarmInMs?: number } | null } | null;
}

export const DEVICE_SETTINGS = new InjectionToken<{ getSettings(): DeviceSettingsView | null | undefined }>(
  'device settings',
);
