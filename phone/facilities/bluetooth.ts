import { clearRepeating, setRepeating } from 'phone/bridge/browser';
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { permissions } from 'phone/permissions/phonePermissions';
import { display } from 'phone/screen/display';
import { switches } from 'phone/screen/switches';

interface Beacon {
  address: string;
  name?: string;
  /** Percent. */
  battery?: number;
}

/** With the strength of its signal in dBm: -50 is at hand, -95 far away. */
type Signal = Beacon & { rssi: number };

const PATH = 'bluetoothle';
const ADVERTISE_EVERY_MS = 500;

const RSSI_AT_1_M = -55;
const WEAKEST_RSSI = -100;
/** Signals are never steady. */
const RIPPLE = [0, 3, -2, 1, -4, 2];

/** How far away a beacon begins to be heard by somebody who walks past it, and the length of his steps. */
const WALK_FROM_M = 60;
const STEP_M = 2;

/** The Bluetooth LE scanner, and the beacons around the phone. */
export function bluetooth() {
  const nearby = new Map<string, ReturnType<typeof setRepeating>>();
  const identifiers = memory.record<Record<string, string>>('bluetoothIdentifiers', {});
  let isInitialized = false;
  let scan: Callback<object>;

  /** Android takes what it hears for a hint at the place, and does not listen in the dark. */
  const mayHear = () => !isAndroid || (display.isOn && switches.isOn('location') && permissions.isGranted('location'));

  const member = (name: string, work: () => unknown) =>
    place(`${PATH}.${name}`, (ok: Callback, err: Callback) => answer(`${PATH}.${name}`, ok, err, work));
  /** These never tell of a failure: what may follow the callback are options. */
  const question = (name: string, work: () => unknown) =>
    place(`${PATH}.${name}`, (ok: Callback) => answer(`${PATH}.${name}`, ok, null, work));

  place(`${PATH}.initialize`, (ok: Callback, options: { request?: boolean } = {}) =>
    answer(`${PATH}.initialize`, ok, null, async () => {
      if (!isAndroid) await permissions.request('bluetooth');
      else if (options.request && !switches.isOn('bluetooth') && (await permissions.confirm('turn on Bluetooth'))) {
        switches.set('bluetooth', true);
      }
      isInitialized = true;
      return { status: isUsable() ? 'enabled' : 'disabled' };
    }),
  );
  question('isInitialized', () => ({ isInitialized }));
  question('isScanning', () => ({ isScanning: !!scan }));
  question('isEnabled', () => ({ isEnabled: isUsable() }));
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
      if (!switches.isOn('bluetooth')) throw { error: 'enable', message: 'Bluetooth not enabled' };
      if (!isInitialized) throw { error: 'initialize', message: 'Bluetooth not initialized' };
      if (scan) throw { error: 'startScan', message: 'Scanning already in progress' };
      if (!permissions.isGranted('bluetooth')) throw { error: 'startScan', message: 'No permission' };
      scan = callback;
      return { status: 'scanStarted' };
    }),
  );
  // Nobody is told that a scan has ended.
  const endScan = () => {
    if (!switches.isOn('bluetooth') || !permissions.isGranted('bluetooth')) scan = undefined;
  };
  switches.onChange('bluetooth', endScan);
  permissions.onChange(endScan);

  function advertise({ address, name, rssi, battery }: Signal): void {
    if (!scan || !mayHear()) return;
    // An iPhone hides the address behind a name of its own for each device.
    const known = isAndroid ? address : (identifiers[address] ??= crypto.randomUUID().toUpperCase());
    tell(scan, { status: 'scanResult', address: known, name, rssi, advertisement: advertisementOf(battery) });
  }
  function takeAway(address: string): void {
    clearRepeating(nearby.get(address));
    nearby.delete(address);
  }
  /** With each signal the phone comes nearer by one step, until it has gone past the beacon and far enough. */
  function layDown(beacon: Beacon, metres = 1, stepM = 0): void {
    takeAway(beacon.address);
    let [distance, count] = [metres, 0];
    const send = () => {
      distance -= stepM;
      if (distance < -WALK_FROM_M) return takeAway(beacon.address);
      const rssi = signalAt(Math.abs(distance)) + RIPPLE[count++ % RIPPLE.length];
      if (rssi >= WEAKEST_RSSI) advertise({ ...beacon, rssi });
    };
    nearby.set(beacon.address, setRepeating(send, ADVERTISE_EVERY_MS));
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
    /** Lays a beacon that far from the phone, which hears it again and again until it is taken away. */
    layDown: (beacon: Beacon, metres?: number) => layDown(beacon, metres),
    /** Carries the phone past a beacon: its signal grows, fades and is gone. */
    walkPast: (beacon: Beacon) => layDown(beacon, WALK_FROM_M, STEP_M),
    takeAway,
  };
}

/** An iPhone that was not asked yet calls its Bluetooth usable. */
export function isUsable(): boolean {
  const isRefused = !isAndroid && permissions.get('bluetooth').startsWith('denied');
  return switches.isOn('bluetooth') && !isRefused;
}

function signalAt(metres: number): number {
  return Math.round(RSSI_AT_1_M - 25 * Math.log10(Math.max(0.5, metres)));
}

/** The advertised data with the battery's level: raw on Android, taken apart on an iPhone. */
function advertisementOf(battery?: number): string | object {
  if (!isAndroid) return battery === undefined ? {} : { serviceData: { '180F': btoa(String.fromCharCode(battery)) } };
  const flags = [2, 1, 6];
  const batteryService = battery === undefined ? [] : [4, 0x16, 0x0f, 0x18, battery];
  return btoa(String.fromCharCode(...flags, ...batteryService));
}
