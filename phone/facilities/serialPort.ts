/*
 * Plays a phone's serial Bluetooth link: the app lists devices, connects to a paired one, writes
 * and subscribes, while the caller pairs devices, brings others near and sends text as the device.
 * With the Bluetooth switch off both lists are empty and connecting fails. Incoming text gathers
 * in `received` until the subscriber's delimiter completes a piece.
 */
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { permissions } from 'phone/permissions/phonePermissions';
import { leaveApp } from 'phone/screen/front';
import { switches } from 'phone/screen/switches';

interface Device {
  id: string;
  address: string;
  name?: string;
}

const PATH = 'bluetoothSerial';

/**
 * The address is also the id, so it is what the app passes to `connect`.
 */
const deviceOf = (address: string, name?: string): Device => ({ id: address, address, name });

/** The serial port over classic Bluetooth. One device at a time is at its other end. */
export function serialPort() {
  const paired = memory.record('serialDevices', { list: [] as Device[] });
  const unpaired: Device[] = [];
  const written: string[] = [];
  let connected: Device | undefined;
  let listener: { delimiter: string; report: Callback<string> } | undefined;
  let received = '';

  // The number of parameters that `work` declares tells where the callbacks begin: `connect` has
  // one, so `ok` and `err` are the second and third arguments; `list` has none, so they come
  // first. Optional parameters with a default would break this, as `length` doesn't count them.
  const member = <A extends unknown[]>(name: string, work: (...args: A) => unknown) =>
    place(`${PATH}.${name}`, (...args: unknown[]) => {
      const [ok, err] = args.slice(work.length) as Callback[];
      answer(`${PATH}.${name}`, ok, err, () => work(...(args.slice(0, work.length) as A)));
    });
  const check = (isSo: boolean, otherwise: string) => {
    if (!isSo) throw otherwise;
  };
  const isOn = () => switches.isOn('bluetooth');

  member('connect', (id: string) => {
    const device = isOn() ? paired.list.find((one) => one.id === id) : undefined;
    // Throws before the assignment, so a failed attempt leaves an existing connection alone. A
    // device that is near but not paired is not found either.
    check(!!device, 'Unable to connect to device');
    connected = device;
  });
  member('disconnect', () => void (connected = undefined));
  member('write', (data: string) => {
    check(!!connected, 'Not connected');
    written.push(data);
  });
  member('list', () => (isOn() ? paired.list : []));
  // This and `isConnected` answer by success or failure, not with a boolean.
  member('isEnabled', () => check(isOn(), 'Bluetooth is disabled.'));
  member('isConnected', () => check(!!connected, 'Not connected.'));
  member('showBluetoothSettings', () => void leaveApp('Settings: Bluetooth', 'The switch is in the phone’s panel.'));
  member('enable', async () => {
    if (!isOn()) check(await permissions.confirm('turn on Bluetooth'), 'User did not enable Bluetooth');
    switches.set('bluetooth', true);
  });
  member('discoverUnpaired', () => (isOn() ? unpaired : []));
  member('unsubscribe', () => void (listener = undefined));
  // Replaces the earlier subscription. Text that has already come stays in `received` and is
  // looked at with the next `receive`.
  place(`${PATH}.subscribe`, (delimiter: string, report: Callback<string>) => void (listener = { delimiter, report }));
  switches.onChange('bluetooth', () => (connected = undefined));

  return {
    /** What the app has sent. */
    written,
    /** Pairs a device with the phone, as its user does in the settings. */
    pair: (address: string, name?: string) => void (paired.list = [...paired.list, deviceOf(address, name)]),
    /** Brings one near that the phone does not know. */
    bring: (address: string, name?: string) => void unpaired.push(deviceOf(address, name)),
    /** The device sends a text. The app hears of it when it is complete. */
    receive(text: string): void {
      received += text;
      // With the delimiter ';', 'ab;cd' has its end at 3: 'ab;' is told, delimiter included, and
      // 'cd' waits for more. The listener is checked each time round, as its report may
      // unsubscribe.
      for (let end = endOf(received); listener && end; end = endOf(received)) {
        tell(listener.report, received.slice(0, end));
        received = received.slice(end);
      }
    },
  };

  // The position just after the first delimiter, or 0 when nothing is complete or nobody listens.
  // An empty delimiter gives 0 as well, which keeps the loop in `receive` from running forever.
  function endOf(text: string): number {
    const at = listener ? text.indexOf(listener.delimiter) : -1;
    return at < 0 ? 0 : at + listener!.delimiter.length;
  }
}
