import { Injectable, inject } from '@angular/core';
import { DeviceBroker } from 'core/module/device/DeviceBroker';
import { DeviceSessionStorage } from 'core/module/device/DeviceSessionStorage';
import type { DeviceSettings } from 'core/module/device/DeviceSettings';
import { DeviceSettingsMapper } from 'core/module/device/DeviceSettingsMapper';

/** What the server has set for this phone, and what the phone tells about itself. */
@Injectable({ providedIn: 'root' })
export class DeviceDAO {
  private readonly broker = inject(DeviceBroker);
  private readonly mapper = inject(DeviceSettingsMapper);
  private readonly session = inject(DeviceSessionStorage);

  /** Nothing while nobody is logged in, nor at the standalone time clock. */
  getSettings(): DeviceSettings | undefined {
    return this.session.get();
  }

  /** Once for each login. */
  async loadSettings(canceller?: PromiseLike<unknown>): Promise<DeviceSettings> {
    const settings = this.mapper.map(await this.broker.getSettings(canceller));
    void this.session.set(settings);
    return settings;
  }

  updateStatus(...status: Parameters<DeviceBroker['updateStatus']>): ReturnType<DeviceBroker['updateStatus']> {
    return this.broker.updateStatus(...status);
  }
}
