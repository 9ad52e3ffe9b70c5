/*
 * Sends battery, location and NFC state to the server through DeviceDAO. After the id has loaded
 * and a short delay has passed, start() reports once and then listens for hardware changes and
 * completed logins. Changes pass through update(), which filters them and slows down the battery
 * level; start and login call report() directly. Each report carries the whole state, not just the
 * changed value.
 */
import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HookService } from 'core/utils/HookService';
import { Device } from 'core/utils/platform/Device';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Time } from 'core/utils/time/Time';

const FIRST_REPORT_AFTER_MS = 3000;
const BATTERY_REPORT_EVERY_MS = 60_000;
/**
 * Other types of HARDWARE_UPDATE are ignored.
 */
const REPORTED = ['battery.level', 'battery.plugged', 'location.ready', 'nfc.enabled'];

/** Keeps the control centre informed about battery, location and tag reader of this phone. */
@Injectable({ providedIn: 'root' })
export class DeviceStats {
  private readonly devices = inject(DeviceDAO);
  private readonly hooks = inject(HookService);
  private readonly platform = inject(Platform);
  private readonly status = inject(HardwareStatus);
  private readonly time = inject(Time);
  private batteryReportedAt?: number;

  async start(): Promise<void> {
    try {
      await this.time.waitToLoad(Device, 'uuid');
    } catch {
      return; // the server knows no phone without an id
    }
    await this.time.delay(FIRST_REPORT_AFTER_MS);
    this.report();
    const { HOOK } = this.hooks;
    // Registered only after the delay; earlier changes are not heard, but the first report reads
    // the state they left behind.
    this.hooks.register(HOOK.HARDWARE_UPDATE, ({ type }: { type: string }) => this.update(type));
    this.hooks.register(HOOK.LOGIN_COMPLETE, () => this.report());
  }

  private update(type: string): void {
    if (!REPORTED.includes(type)) return;
    // Only the level is limited; plugging in or out is reported at once. A level change 30 seconds
    // after the last counted one is dropped, one after 61 seconds goes out. Before the first, the
    // distance is measured from 0 and is far above a minute.
    if (type === 'battery.level') {
      const now = Date.now();
      // The distance: a clock that was set back must not end the reports.
      if (Math.abs(now - (this.batteryReportedAt ?? 0)) < BATTERY_REPORT_EVERY_MS) return;
      this.batteryReportedAt = now;
    }
    this.report();
  }

  private report(): void {
    const { battery, location, nfc } = this.platform.isBrowser ? invented() : this.status;
    // Compared with undefined because a level of 0 and a false are real measurements. Until all
    // three are known, no report goes out.
    if (!Device.uuid || battery.level === undefined || location.ready === undefined || nfc.enabled === undefined)
      return;
    const isSent = this.devices.updateStatus(Device.uuid, battery.level, location.ready, nfc.enabled);
    isSent.catch(() => undefined); // the next change sends everything again
  }
}

/** A desktop browser cannot tell. */
function invented(): { battery: { level: number }; location: { ready: boolean }; nfc: { enabled: boolean } } {
  return {
    battery: { level: Math.round(Math.random() * 100) },
    location: { ready: Math.random() < 0.5 },
    nfc: { enabled: Math.random() < 0.5 },
  };
}

/** Start-up step. */
export function startDeviceReports(): void {
  // Not awaited, so the wait for the id does not hold up the start of the app.
  void service(DeviceStats).start();
}
