/** What is known of this phone. One record for the whole app, filled once the phone is ready. */
export interface DeviceRecord {
  /** An emulator. */
  isVirtual?: boolean;
  manufacturer?: string;
  model?: string;
  /** Name of the operating system. */
  platform?: string;
  serial?: string;
  uuid?: string;
  imei?: string;
  /** In physical pixels. */
  screen: { width?: number; height?: number };
  installedVersion: {
    /** The operating system. */
    platform?: string;
    /** The phone's bridge. */
    cordova?: string;
    /** The app's scripts. */
    js?: string;
    /** The installed package. */
    base?: string;
    /** Version code of the Google Play services, -1 when it cannot be read. */
    playServices?: number;
  };
}

export const Device: DeviceRecord = {
  isVirtual: undefined,
  manufacturer: undefined,
  model: undefined,
  platform: undefined,
  serial: undefined,
  uuid: undefined,
  imei: undefined,
  screen: { width: undefined, height: undefined },
  installedVersion: {
    platform: undefined,
    cordova: undefined,
    js: undefined,
    base: undefined,
    playServices: undefined,
  },
};
