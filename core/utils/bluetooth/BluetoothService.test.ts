import { TestBed } from '@angular/core/testing';
import { BluetoothService } from 'core/utils/bluetooth/BluetoothService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

type Answer = (result?: unknown) => void;

describe('The serial port over Bluetooth', () => {
  const [PRINTER, SCALE] = ['00:1A', '00:1B'];
  let isConnected: boolean;
  let port: BluetoothService;

  beforeEach(() => {
    localStorage.clear();
    isConnected = false;
    const devices = [PRINTER, SCALE].map((address) => ({ id: address, address }));
    pickUpPhone('android', {
      bluetoothSerial: {
        connect: (id: string, ok: Answer, err: Answer) =>
          id === PRINTER ? ok(void (isConnected = true)) : err('Unable to connect to device'),
        isConnected: (ok: Answer, err: Answer) => (isConnected ? ok() : err('Not connected.')),
        list: (ok: Answer) => ok(devices),
        subscribe: (delimiter: string, report: Answer) => {
          for (const line of ['one', 'two']) report(line + delimiter);
        },
      },
    });
    port = TestBed.inject(BluetoothService);
    phoneIsReady();
  });
  afterEach(() => {
    localStorage.clear();
    putPhoneAway();
  });

  const active = async () => (await port.list()).filter((device) => device.active).map(({ address }) => address);

  it('marks the paired device that it is connected to, for as long as it is', async () => {
    expect(await active()).toEqual([]);
    await port.connect(PRINTER);
    await expect(port.connect(SCALE)).rejects.toBeDefined();
    expect([await port.isConnected(), await active()]).toEqual([PRINTER, [PRINTER]]);
    isConnected = false;
    await expect(port.isConnected()).rejects.toBeDefined();
    expect(await active()).toEqual([]);
  });

  it('reports each line that the device sends', () => {
    const lines: string[] = [];
    void port.subscribe('\n', (line) => lines.push(line));
    expect(lines).toEqual(['one\n', 'two\n']);
  });
});
