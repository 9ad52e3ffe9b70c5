import { Injectable, inject } from '@angular/core';
import type { DeviceSettingsRecord } from 'core/module/device/DeviceSettingsRecord';
import { Http } from 'core/utils/http/Http';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { resultOf } from 'core/utils/http/resultOf';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';

@Injectable({ providedIn: 'root' })
export class DeviceBroker {
  private readonly http = inject(Http);
  private readonly urls = inject(UrlBuilder);

  async getSettings(canceller?: PromiseLike<unknown>): Promise<DeviceSettingsRecord> {
    const url = this.urls.get('device/settings');
    return resultOf(await this.http.get<DeviceSettingsRecord>(url, { canceller, attempts: 3 }));
  }

  updateStatus(uuid: string, batteryLevel: number, locationReady: boolean, nfcEnabled: boolean): Promise<HTTPResponse> {
    const status = {
      uuid,
      batterysoc: batteryLevel,
      is_device_gps_active: locationReady,
      is_device_nfc_active: nfcEnabled,
    };
    return this.http.put(this.urls.get('device/status'), status, { isAutomated: true });
  }
}
