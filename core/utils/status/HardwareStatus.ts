import { Injectable, inject } from '@angular/core';
import { Platform } from 'core/utils/platform/Platform';

/** No value until a test reports one. Who asks whether an unset flag is so gets no. */
const unset = <T>(): T | undefined => undefined;

/**
 * The live picture of the phone that everyone reads instead of asking the phone. Only the hardware watcher writes it.
 * Fields are addressed by group and name, as in "location.ready".
 */
@Injectable({ providedIn: 'root' })
export class HardwareStatus {
  private readonly platform = inject(Platform);
  private readonly reader = this.platform.isBrowser ? true : unset<boolean>();

  /** The app is in the foreground. */
  readonly view = { active: !this.platform.hasStartedUnseen };
  /** The display; reported on Android only. */
  readonly screen = { on: true };
  readonly keyboard = { shown: false };
  readonly nfc = { available: this.reader, enabled: this.reader };
  readonly connection = { online: true, type: unset<string>() };
  readonly location = {
    /** Allowed and switched on. */
    ready: unset<boolean>(),
    enabled: unset<boolean>(),
    /** Refused for good. */
    denied: unset<boolean>(),
    authorized: unset<boolean>(),
    mode: unset<string>(),
    /** How the phone moves, "in_vehicle". */
    activity: unset<string>(),
  };
  readonly bluetooth = { enabled: unset<boolean>() };
  readonly bluetoothLE = {
    denied: unset<boolean>(),
    authorized: unset<boolean>(),
    /** Beacons can be scanned. */
    ready: unset<boolean>(),
  };
  /** Level in percent. */
  readonly battery = { plugged: unset<boolean>(), level: unset<number>() };
  readonly notification = { enabled: unset<boolean>(), denied: unset<boolean>() };
  readonly calls = { enabled: unset<boolean>(), denied: unset<boolean>(), state: unset<string>() };
  readonly orientation = { portrait: unset<boolean>() };
  /** Free space in gigabytes, "12.3". */
  readonly storage = { enabled: unset<boolean>(), denied: unset<boolean>(), freeSpace: unset<string>() };
}
