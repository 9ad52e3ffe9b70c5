import type { ScanReport } from 'core/utils/bluetooth/BluetoothLEPlugin';

/** Beacons of this maker carry their serial number in the name: "BlueUp-03-451". */
const BLUE_UP_MARKER = 'BlueUp';

/** Of the Battery Service, 0x180F: where an Android phone finds its upper byte and the level behind it. */
const BATTERY_SERVICE = { uuid: '180F', upperByte: 0x18, place: 6 };

/** What a name tells: "SN: 03/451" to be read, and "SN451" to be compared. */
export function readName(name: string | undefined): { deviceName?: string; serial?: string } {
  if (!name?.includes(BLUE_UP_MARKER)) return { deviceName: name, serial: undefined };
  const deviceName = name.replace(`${BLUE_UP_MARKER}-`, 'SN: ').replace('-', '/');
  return { deviceName, serial: `SN${name.slice(name.lastIndexOf('-') + 1)}` };
}

/** In percent; nothing when the advertisement does not tell it. */
export function readBatteryLevel(advertisement: ScanReport['advertisement']): number | undefined {
  try {
    if (typeof advertisement === 'string') {
      const bytes = atob(advertisement);
      const { upperByte, place } = BATTERY_SERVICE;
      return bytes.charCodeAt(place) === upperByte ? known(bytes.charCodeAt(place + 1)) : undefined;
    }
    const level = advertisement?.serviceData?.[BATTERY_SERVICE.uuid];
    return level === undefined ? undefined : known(atob(level).charCodeAt(0));
  } catch {
    return undefined; // a beacon that cannot be read is heard all the same
  }
}

function known(byte: number): number | undefined {
  return Number.isNaN(byte) ? undefined : byte;
}
