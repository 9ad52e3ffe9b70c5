interface AlarmProfile {
  /** In minutes; without it there is neither a time alarm nor a technical alarm. */
  timeAlarmDuration?: number;
  /** In seconds. */
  preAlarm?: number;
  checkConnection?: boolean;
  alertButton?: boolean;
  requiresConfirmation?: boolean;
  functionTest?: boolean;
  alarmPhone?: string;
}

export interface DeviceSettings {
  /** `interval` in seconds. */
  gps: { active: boolean; interval?: number } | null;
  alarmprofile?: AlarmProfile;
  admin: boolean;
  force_feedback: boolean;
  modules: string[];
}

/** Settings by user id: the demo company hands every guard a phone of his own. Whoever is missing has the usual ones. */
export function deviceSettings(): Record<number, DeviceSettings> {
  return {
    // Works alone at night.
    103: {
      ...usualDeviceSettings(),
      gps: { active: true, interval: 30 },
      alarmprofile: {
        timeAlarmDuration: 30,
        preAlarm: 60,
        checkConnection: true,
        alertButton: true,
        requiresConfirmation: true,
        functionTest: false,
        alarmPhone: '+49 69 90009100',
      },
    },
  };
}

export function usualDeviceSettings(): DeviceSettings {
  return { gps: { active: false }, admin: false, force_feedback: false, modules: ['forms'] };
}
