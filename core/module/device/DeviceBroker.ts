/*
 * Fetches the phone's settings from the server and puts the phone's battery, location and NFC
 * state there, both through the HTTP helpers inherited from Broker. The arguments of a status
 * update are renamed to the body's field names, such as batteryLevel to batterysoc.
 */
import { Injectable } from '@angular/core';
import type { DeviceSettingsRecord } from 'core/module/device/DeviceSettingsRecord';
import { Broker } from 'core/utils/http/Broker';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';

@Injectable({ providedIn: 'root' })
export class DeviceBroker extends Broker {
  getSettings(canceller?: PromiseLike<unknown>): Promise<DeviceSettingsRecord> {
    return this.httpGet('device/settings', { canceller, attempts: 3 });
  }

  updateStatus(uuid: string, batteryLevel: number, locationReady: boolean, nfcEnabled: boolean): Promise<HTTPResponse> {
    const data = {
      uuid,
      batterysoc: batteryLevel,
      is_device_gps_active: locationReady,
      is_device_nfc_active: nfcEnabled,
    };
    return this.httpPut('device/status', { data, isAutomated: true });
  }
}
