import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid, isIOS } from 'phone/bridge/platform';
import { isUsable } from 'phone/facilities/bluetooth';
import type { PermissionName, PermissionState } from 'phone/permissions/Permissions';
import { permissions } from 'phone/permissions/phonePermissions';
import { leaveApp } from 'phone/screen/front';
import { switches } from 'phone/screen/switches';

const PATH = 'cordova.plugins.diagnostic';

const STATUS: Record<PermissionState, string> = isIOS
  ? {
      notAsked: 'not_determined',
      granted: 'authorized',
      whileInUse: 'authorized_when_in_use',
      deniedOnce: 'denied_always',
      deniedAlways: 'denied_always',
    }
  : {
      notAsked: 'NOT_REQUESTED',
      granted: 'GRANTED',
      whileInUse: 'authorized_when_in_use',
      deniedOnce: 'DENIED_ONCE',
      deniedAlways: 'DENIED_ALWAYS',
    };

const RUNTIME: Record<string, PermissionName> = {
  CALL_PHONE: 'calls',
  BLUETOOTH_SCAN: 'bluetooth',
  BLUETOOTH_CONNECT: 'bluetooth',
  ACCESS_FINE_LOCATION: 'location',
  POST_NOTIFICATIONS: 'notifications',
};

type Query = (ok: Callback, err: Callback, argument?: unknown) => void;

const status = (name: PermissionName) => STATUS[permissions.get(name)];
const request = async (name: PermissionName) => STATUS[await permissions.request(name)];
const powered = (isOn: boolean) => (isOn ? 'powered_on' : 'powered_off');
const locationMode = () => (switches.isOn('location') ? 'high_accuracy' : 'location_off');

/** The states of permissions and switches, requests, and the ways into the system's settings. */
export function diagnostic(battery: { readonly level: number }) {
  const opened: string[] = [];
  const openSettings = (name: string, hint: string) => () => {
    opened.push(name);
    leaveApp(`Settings: ${name}`, hint);
  };
  const appSettings = openSettings('App', 'Permissions are set in the phone’s panel.');

  const queries: Record<string, (argument?: unknown) => unknown> = {
    getCurrentBatteryLevel: () => battery.level,
    isBluetoothAvailable: isUsable,
    isLocationEnabled: () => switches.isOn('location'),
    getLocationAuthorizationStatus: () => status('location'),
    isLocationAuthorized: () => permissions.isGranted('location'),
    requestLocationAuthorization: () => request('location'),
    isRemoteNotificationsEnabled: () => permissions.isGranted('notifications'),
    getMotionAuthorizationStatus: () => status('motion'),
    requestMotionAuthorization: () => request('motion'),
    ...(isAndroid ? androidQueries() : iosQueries()),
  };
  for (const [name, query] of Object.entries(queries)) {
    const call: Query = (ok, err, argument) => answer(`${PATH}.${name}`, ok, err, () => query(argument));
    place(`${PATH}.${name}`, call);
  }

  place(`${PATH}.switchToSettings`, (ok: Callback<void>, err: Callback) =>
    answer(`${PATH}.switchToSettings`, ok, err, appSettings),
  );
  if (isAndroid) {
    const hint = 'The switch is in the phone’s panel.';
    place(`${PATH}.switchToBluetoothSettings`, openSettings('Bluetooth', hint));
    place(`${PATH}.switchToLocationSettings`, openSettings('Location', hint));
    place(`${PATH}.switchToNFCSettings`, openSettings('NFC', hint));
    place(`${PATH}.switchToNotificationSettings`, openSettings('Notifications', hint));
    place(`${PATH}.registerPermissionRequestCompleteHandler`, (callback: Callback) =>
      permissions.onRequestComplete(callback),
    );
    registration('registerNFCStateChangeHandler', (report) =>
      switches.onChange('nfc', (isOn) => report(powered(isOn))),
    );
  }
  registration('registerBluetoothStateChangeHandler', (report) =>
    switches.onChange('bluetooth', (isOn) => report(powered(isOn))),
  );
  registration('registerLocationStateChangeHandler', (report) => {
    if (isAndroid) switches.onChange('location', () => report(locationMode()));
    else reportLocationPermission(report);
  });
  return { openedSettings: opened };
}

function androidQueries(): Record<string, (argument?: unknown) => unknown> {
  return {
    getPermissionAuthorizationStatus: (name) => status(RUNTIME[name as string]),
    requestRuntimePermission: (name) => request(RUNTIME[name as string]),
    getBluetoothAuthorizationStatuses: () => ({
      BLUETOOTH_SCAN: status('bluetooth'),
      BLUETOOTH_CONNECT: status('bluetooth'),
    }),
    requestBluetoothAuthorization: () => request('bluetooth'),
    hasBluetoothLESupport: () => true,
    getLocationMode: locationMode,
    isNFCPresent: () => true,
    isNFCEnabled: () => switches.isOn('nfc'),
    isNFCAvailable: () => switches.isOn('nfc'),
    getExternalStorageAuthorizationStatus: () => status('storage'),
    requestExternalStorageAuthorization: () => request('storage'),
    isExternalStorageAuthorized: () => permissions.isGranted('storage'),
  };
}

function iosQueries(): Record<string, () => unknown> {
  const isGranted = () => permissions.isGranted('notifications');
  return {
    getRemoteNotificationTypes: () => ({ alert: isGranted(), sound: isGranted(), badge: isGranted() }),
    getRemoteNotificationsAuthorizationStatus: () => status('notifications'),
    requestRemoteNotificationsAuthorization: () => request('notifications'),
  };
}

function reportLocationPermission(report: (state: string) => void): void {
  let known = status('location');
  permissions.onChange(() => {
    if (status('location') === known) return;
    known = status('location');
    report(known);
  });
}

/** One handler at a time; called without one, the phone reports to nobody. */
function registration(name: string, watch: (report: (state: string) => void) => void): void {
  let handler: Callback<string>;
  watch((state) => tell(handler, state));
  place(`${PATH}.${name}`, (callback?: Callback<string>) => {
    handler = callback;
  });
}
