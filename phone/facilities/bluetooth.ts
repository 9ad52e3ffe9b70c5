import { clearRepeating, setRepeating } from 'phone/bridge/browser';
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { permissions } from 'phone/permissions/phonePermissions';
import { switches } from 'phone/screen/switches';

interface Beacon {
  address: string;
  name?: string;
  /** Signal strength in dBm: -50 is at hand, -95 far away. */
  rssi: number;
  /** Percent. */
  battery?: number;
}

const PATH = 'bluetoothle';
const ADVERTISE_EVERY_MS = 500;

/** The Bluetooth LE scanner, and the beacons around the phone. */
export function bluetooth() {
  const nearby = new Map<string, ReturnType<typeof setRepeating>>();
  let isInitialized = false;
  let scan: Callback<object>;

  function refuseWhenOff(): void {
    if (!switches.isOn('bluetooth')) throw { error: 'enable', message: 'Bluetooth not enabled' };
  }
  const member = (name: string, work: () => unknown) =>
    place(`${PATH}.${name}`, (ok: Callback, err: Callback) => answer(`${PATH}.${name}`, ok, err, work));
  /** These never tell of a failure: what may follow the callback are options. */
  const question = (name: string, work: () => unknown) =>
    place(`${PATH}.${name}`, (ok: Callback) => answer(`${PATH}.${name}`, ok, null, work));

  question('initialize', () => {
    isInitialized = true;
    return { status: switches.isOn('bluetooth') ? 'enabled' : 'disabled' };
  });
  question('isInitialized', () => ({ isInitialized }));
  question('isScanning', () => ({ isScanning: !!scan }));
  question('isEnabled', () => ({ isEnabled: switches.isOn('bluetooth') }));
  question('getAdapterInfo', () => ({
    name: 'Phone',
    address: '02:00:00:00:00:00',
    isInitialized,
    isScanning: !!scan,
  }));
  member('enable', () => switches.set('bluetooth', true));
  member('disable', () => switches.set('bluetooth', false));
  member('stopScan', () => {
    if (!scan) throw { error: 'stopScan', message: 'Not scanning' };
    scan = undefined;
    return { status: 'scanStopped' };
  });
  place(`${PATH}.startScan`, (callback: Callback<object>, err: Callback) =>
    answer(`${PATH}.startScan`, callback, err, () => {
      refuseWhenOff();
      if (!isInitialized) throw { error: 'initialize', message: 'Bluetooth not initialized' };
      if (scan) throw { error: 'startScan', message: 'Scanning already in progress' };
      if (isAndroid && !permissions.isGranted('bluetooth')) throw { error: 'startScan', message: 'No permission' };
      scan = callback;
      return { status: 'scanStarted' };
    }),
  );
  switches.onChange('bluetooth', (isOn) => {
    if (!isOn) scan = undefined;
  });

  function advertise(beacon: Beacon): void {
    const { address, name, rssi, battery } = beacon;
    tell(scan, { status: 'scanResult', address, name, rssi, advertisement: advertisementOf(battery) });
  }
  function takeAway(address: string): void {
    clearRepeating(nearby.get(address));
    nearby.delete(address);
  }
  return {
    get enabled() {
      return switches.isOn('bluetooth');
    },
    set enabled(value: boolean) {
      switches.set('bluetooth', value);
    },
    get isScanning() {
      return !!scan;
    },
    /** One advertisement of a beacon. */
    advertise,
    /** Lays a beacon beside the phone, which hears it again and again until it is taken away. */
    layDown(beacon: Beacon): void {
      takeAway(beacon.address);
      nearby.set(
        beacon.address,
        setRepeating(() => advertise(beacon), ADVERTISE_EVERY_MS),
      );
    },
    takeAway,
  };
}

/** The advertised data with the battery's level: raw on Android, taken apart on an iPhone. */
function advertisementOf(battery?: number): string | object {
  if (!isAndroid) return battery === undefined ? {} : { serviceData: { '180F': btoa(String.fromCharCode(battery)) } };
  const flags = [2, 1, 6];
  const batteryService = battery === undefined ? [] : [4, 0x16, 0x0f, 0x18, battery];
  return btoa(String.fromCharCode(...flags, ...batteryService));
}
