import { Injectable } from '@angular/core';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** The device that the serial port was connected to last. */
@Injectable({ providedIn: 'root' })
export class BluetoothDeviceStorage extends LocalStorageApp<string> {
  constructor() {
    super('bluetooth');
  }
}
