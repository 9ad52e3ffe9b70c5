/** What the phone answers when it is asked for a permission. Compare with these entries, never with fixed texts. */
export interface PermissionStatus {
  GRANTED: string;
  GRANTED_WHEN_IN_USE: string;
  NOT_REQUESTED: string;
  DENIED_ONCE?: string;
  DENIED_ALWAYS: string;
  RESTRICTED?: string;
}

export const IOS_STATUS: PermissionStatus = {
  GRANTED: 'authorized',
  GRANTED_WHEN_IN_USE: 'authorized_when_in_use',
  NOT_REQUESTED: 'not_determined',
  DENIED_ALWAYS: 'denied_always',
  RESTRICTED: 'restricted',
};

export const ANDROID_STATUS: PermissionStatus = {
  GRANTED: 'GRANTED',
  GRANTED_WHEN_IN_USE: 'authorized_when_in_use',
  NOT_REQUESTED: 'NOT_REQUESTED',
  DENIED_ONCE: 'DENIED_ONCE',
  DENIED_ALWAYS: 'DENIED_ALWAYS',
};

export const LocationMode = {
  BATTERY_SAVING: 'battery_saving',
  DEVICE_ONLY: 'device_only',
  HIGH_ACCURACY: 'high_accuracy',
  LOCATION_OFF: 'location_off',
} as const;
