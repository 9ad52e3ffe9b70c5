import { Injectable, inject } from '@angular/core';
import { BluetoothDeviceStorage } from 'core/utils/bluetooth/BluetoothDeviceStorage';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';

export interface BluetoothDevice {
  id: string;
  address: string;
  name?: string;
  /** The serial port is connected to it. */
  active?: boolean;
}

interface SerialPort {
  connect(id: string, ok: Success, err: Failure): void;
  disconnect(ok: Success, err: Failure): void;
  write(data: string, ok: Success, err: Failure): void;
  subscribe(delimiter: string, report: Success<string>, err: Failure): void;
  unsubscribe(ok: Success, err: Failure): void;
  list(ok: Success<BluetoothDevice[]>, err: Failure): void;
  isEnabled(ok: Success, err: Failure): void;
  isConnected(ok: Success, err: Failure): void;
  showBluetoothSettings(ok: Success, err: Failure): void;
  enable(ok: Success, err: Failure): void;
  discoverUnpaired(ok: Success<BluetoothDevice[]>, err: Failure): void;
}

/** A search takes 12 s. */
const LONGEST_SEARCH_MS = 30_000;

/** The phone's serial port over classic Bluetooth. */
@Injectable({ providedIn: 'root' })
export class BluetoothService extends PluginManager<SerialPort> {
  private readonly device = inject(BluetoothDeviceStorage);

  constructor() {
    super({
      PLUGIN_PATH: 'bluetoothSerial',
      PLUGIN_NAME: 'BluetoothService',
      limitsMs: {
        connect: NO_LIMIT, // the user may have to enter a code
        enable: NO_LIMIT,
        showBluetoothSettings: NO_LIMIT,
        discoverUnpaired: LONGEST_SEARCH_MS,
      },
    });
  }

  disconnect = () => this.ask('disconnect');
  write = (data: string) => this.ask('write', data);
  unsubscribe = () => this.ask('unsubscribe');
  /** Rejects when Bluetooth is off. */
  isEnabled = () => this.ask('isEnabled');
  showBluetoothSettings = () => this.ask('showBluetoothSettings');
  enable = () => this.ask('enable');
  discoverUnpaired = () => this.ask('discoverUnpaired');

  async connect(id: string): Promise<void> {
    await this.ask('connect', id);
    this.device.set(id);
  }

  /** Reports whatever ends with the delimiter. Settles only when the port fails. */
  subscribe(delimiter: string, report: Success<string>): Promise<never> {
    return new Promise((_resolve, reject) => this.ex('subscribe', reject)(delimiter, report, reject));
  }

  /** The id of the connected device. Rejects without a connection. */
  async isConnected(): Promise<string | undefined> {
    await this.ask('isConnected');
    return this.device.get();
  }

  /** All that were paired with the phone. */
  async list(): Promise<BluetoothDevice[]> {
    const devices = await this.ask('list');
    const connected = await this.isConnected().catch(() => undefined); // then none is marked
    return devices.map((device) => (device.address === connected ? { ...device, active: true } : device));
  }
}
