/** The settings as the server sends them. */
export interface DeviceSettingsRecord {
  /** `interval` in seconds. */
  gps?: { active?: boolean; interval?: number } | null;
  alarmprofile?: AlarmProfileRecord | null;
  admin?: boolean;
  force_feedback?: boolean;
  modules?: unknown;
  /** What `modules` was called before. */
  addons?: unknown;
}

export interface AlarmProfileRecord {
  /** In minutes. */
  timeAlarmDuration?: number | null;
  /** Of warning before the time alarm, in seconds. */
  preAlarm?: number | null;
  /** Also raise an alarm when the connection is lost. */
  checkConnection?: boolean;
  alertButton?: boolean;
  alarmPhone?: string;
  requiresConfirmation?: boolean;
  functionTest?: boolean;
}
