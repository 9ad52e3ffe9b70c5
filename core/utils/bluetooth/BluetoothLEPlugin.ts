import { Injectable, NgZone, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';

/** One advertisement of one beacon. */
export interface ScanReport {
  /** An iPhone makes up its own. The first report only tells that the scan runs, and has none. */
  address?: string;
  name?: string;
  /** In dBm. */
  rssi: number;
  /** Base64 on Android, a record on an iPhone. */
  advertisement?: string | { serviceData?: Record<string, string> };
}

type Flags = Record<string, unknown>;

interface Scanner {
  initialize(ok: Success<{ status: string }>, options: { request: boolean; statusReceiver: boolean }): void;
  isInitialized(ok: Success<Flags>): void;
  isScanning(ok: Success<Flags>): void;
  isEnabled(ok: Success<Flags>): void;
  getAdapterInfo(ok: Success<object>): void;
  enable(ok: Success, err: Failure): void;
  disable(ok: Success, err: Failure): void;
  startScan(report: Success<ScanReport>, err: Failure, options: object): void;
  stopScan(ok: Success<unknown>, err: Failure): void;
}

/** Every advertisement of every device, as fast as the phone can. */
const EVERYTHING = { services: [], allowDuplicates: true, scanMode: 2, matchMode: 1, matchNum: 3, callbackType: 1 };

/** The phone's ear for beacons. */
@Injectable({ providedIn: 'root' })
export class BluetoothLEPlugin extends PluginManager<Scanner> {
  private readonly ngZone = inject(NgZone);

  constructor() {
    super({
      PLUGIN_PATH: 'bluetoothle',
      PLUGIN_NAME: 'BluetoothLEPlugin',
      limitsMs: { initialize: NO_LIMIT, enable: NO_LIMIT }, // both ask the user to switch Bluetooth on
    });
  }

  enable = () => this.ask('enable');
  disable = () => this.ask('disable');
  getAdapterInfo = (): Promise<object> => this.askBy('getAdapterInfo', (member, ok) => member(ok));

  /** Asks the user to switch Bluetooth on. */
  initialize(): Promise<unknown> {
    return this.askBy('initialize', (member, ok) => member(ok, { request: true, statusReceiver: false }));
  }

  isInitialized = () => this.question('isInitialized');
  isScanning = () => this.question('isScanning');
  isEnabled = () => this.question('isEnabled');

  /** Settles only when the scan breaks. Reports come outside of Angular's zone. */
  startScan(report: (advertisement: ScanReport) => void): Promise<never> {
    return new Promise((_resolve, reject) => {
      const fail: Failure = (error) => this.ngZone.run(() => reject(error));
      this.exOutside('startScan', reject)(report, fail, EVERYTHING);
    });
  }

  stopScan = () => this.askAndLog('stopScan');

  /** The answer is a record with the flag of the same name: true, 1 or "true". */
  private async question(name: 'isInitialized' | 'isScanning' | 'isEnabled'): Promise<boolean> {
    const flags: Flags = await this.askBy(name, (member, ok) => member(ok));
    return _.toBoolean(flags[name]);
  }
}
