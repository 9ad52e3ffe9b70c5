/*
 * Hands the name 'device' to SessionManager, whose inherited get and set DeviceDAO uses for the
 * current DeviceSettings.
 */
import { Injectable } from '@angular/core';
import type { DeviceSettings } from 'core/module/device/DeviceSettings';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

@Injectable({ providedIn: 'root' })
export class DeviceSessionStorage extends SessionManager<DeviceSettings> {
  constructor() {
    super('device');
  }
}
