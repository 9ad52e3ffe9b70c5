import { Injectable, NgZone, inject } from '@angular/core';
import { FileSystem } from 'core/utils/files/FileSystem';
import { BackgroundLocationPlugin } from 'core/utils/geolocation/BackgroundLocationPlugin';
import { HookName } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import { NetworkService } from 'core/utils/network/NetworkService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { PhoneCallStatePlugin } from 'core/utils/phone/PhoneCallStatePlugin';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { HardwareActiveTest } from 'core/utils/status/HardwareActiveTest';
import { HardwarePassiveTest } from 'core/utils/status/HardwarePassiveTest';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { TestValue } from 'core/utils/status/HardwareTest';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';

const active = (fields: Partial<HardwareActiveTest>) => new HardwareActiveTest(fields);
const passive = (fields: Partial<HardwarePassiveTest>) => new HardwarePassiveTest(fields);

/** A turned phone needs a moment until its window has the new size. */
const ORIENTATION_DELAY_MS = 300;

/**
 * What is asked and listened to. Each answer lands in the field of the hardware status that is named like the test, or
 * in those that the answer names. Intervals are counted in seconds; what changes rarely is asked rarely.
 */
@Injectable({ providedIn: 'root' })
export class HardwareTests {
  private readonly diagnostics = inject(DiagnosticService);
  private readonly files = inject(FileSystem);
  private readonly hooks = inject(HookService);
  private readonly motion = inject(BackgroundLocationPlugin);
  private readonly network = inject(NetworkService);
  private readonly nfc = inject(NFCService);
  private readonly phoneCalls = inject(PhoneCallStatePlugin);
  private readonly platform = inject(Platform);
  private readonly status = inject(HardwareStatus);
  private readonly zone = inject(NgZone);

  readonly groups = {
    connection: {
      online: this.followHooks('CONNECTION_ESTABLISHED', 'CONNECTION_LOST'),
      type: active({
        interval: 1,
        test: () => this.network.getConnectionType(),
        onChange: (type) => {
          if (type !== 'none') this.status.connection.online = true;
        },
      }),
    },
    nfc: {
      available: active({ once: true, test: () => this.findNfc() }),
      enabled: active({
        androidOnly: true,
        interval: 60,
        test: () => this.diagnostics.isNFCEnabled(),
        onChange: this.tell('NFC_ENABLED', 'NFC_DISABLED'),
      }),
      listener: passive({
        androidOnly: true,
        listener: (set) =>
          this.diagnostics.registerNFCStateChangeHandler((state) => {
            if (state !== 'powered_on' && state !== 'powered_off') return;
            const enabled = state === 'powered_on';
            this.tell('NFC_ENABLED', 'NFC_DISABLED')(enabled);
            set({ enabled });
          }),
      }),
    },
    // The beacon scanners switch these two on.
    bluetooth: {
      enabled: active({
        disabled: true,
        interval: 60,
        test: () => this.isBluetoothOn(),
        onChange: this.tell('BLUETOOTH_ENABLED', 'BLUETOOTH_DISABLED'),
      }),
      // No field of the status has this name: a report makes the tests of the group run again.
      listener: passive({
        disabled: true,
        listener: (set) =>
          this.diagnostics.registerBluetoothStateChangeHandler((state) => {
            // Every scan has ended with it, also when Bluetooth is on again before the next test.
            if (state === 'powered_off') {
              set({ enabled: false });
              this.groups.bluetoothLE.ready.refresh = true;
            }
            set(state);
          }),
        onChange: () => this.hooks.execute(this.hooks.HOOK.BLUETOOTH_DISABLED),
      }),
    },
    bluetoothLE: {
      authorized: active({
        androidOnly: true,
        interval: 3600,
        test: async () => {
          // Phones also tell of the permission to advertise, which the app never asks for.
          const { BLUETOOTH_SCAN, BLUETOOTH_CONNECT } = await this.diagnostics.getBluetoothAuthorizationStatuses();
          const [scan, connect] = [this.permission(BLUETOOTH_SCAN), this.permission(BLUETOOTH_CONNECT)];
          return { authorized: scan.enabled && connect.enabled, denied: scan.denied || connect.denied };
        },
      }),
      ready: active({
        interval: 1,
        test: () =>
          this.status.bluetooth.enabled &&
          (this.platform.isIOS || (this.status.location.ready && this.status.bluetoothLE.authorized)),
        onChange: this.tell('BLUETOOTH_LE_ENABLED', 'BLUETOOTH_LE_DISABLED'),
      }),
    },
    location: {
      enabled: active({ interval: 5, test: () => this.diagnostics.isLocationEnabled() }),
      mode: active({ androidOnly: true, interval: 3600, test: () => this.diagnostics.getLocationMode() }),
      activity: passive({
        listener: (set) =>
          this.motion.onActivityChange(
            ({ activity }) => set(activity),
            () => undefined,
          ),
      }),
      ready: active({
        interval: 1,
        test: () => this.status.location.authorized && this.status.location.enabled,
        onChange: this.tell('LOCATION_ENABLED', 'LOCATION_DISABLED'),
      }),
      authorized: active({
        interval: 30,
        test: async () => this.locationPermission(await this.diagnostics.getLocationAuthorizationStatus()),
      }),
      listener: passive({
        listener: (set) =>
          this.diagnostics.registerLocationStateChangeHandler((state) =>
            set(
              this.platform.isIOS
                ? this.locationPermission(state)
                : { mode: state, enabled: state !== this.diagnostics.LOCATION_MODE?.LOCATION_OFF },
            ),
          ),
      }),
    },
    view: {
      active: passive({
        listener: (set) => [this.platform.onResume(() => set(true)), this.platform.onPause(() => set(false))],
        onChange: this.tell('APP_RESUMED', 'APP_PAUSED'),
      }),
    },
    screen: { on: this.followHooks('SCREEN_ON', 'SCREEN_OFF') },
    battery: {
      level: active({
        disabled: this.diagnostics.isMissing('getCurrentBatteryLevel'),
        interval: 120,
        test: () => this.diagnostics.getCurrentBatteryLevel(),
      }),
      listener: passive({
        listener: (set) =>
          this.listenTo('batterystatus', (event) => {
            const { isPlugged, level } = event as Event & { isPlugged?: boolean; level?: number };
            set({ plugged: isPlugged, level });
          }),
        onChange: (change) => {
          if (typeof change !== 'object' || change['plugged'] === undefined) return;
          this.tell('BATTERY_STARTED_CHARGING', 'BATTERY_STOPPED_CHARGING')(change['plugged']);
        },
      }),
    },
    notification: {
      ios: active({
        iosOnly: true,
        interval: 30,
        test: async () => this.permission(await this.diagnostics.getRemoteNotificationsAuthorizationStatus()),
      }),
      android: active({
        androidOnly: true,
        interval: 30,
        test: async () => ({ enabled: await this.diagnostics.isRemoteNotificationsEnabled(), denied: false }),
      }),
    },
    calls: {
      state: passive({
        androidOnly: true,
        disabled: true,
        listener: (set) => this.phoneCalls.watch(set),
        onChange: (state) => this.hooks.execute(this.hooks.HOOK.PHONE_CALL_STATUS_CHANGE, state),
      }),
      authorized: active({ androidOnly: true, interval: 30, test: () => this.callPermission() }),
    },
    orientation: {
      test: passive({
        listener: (set) =>
          this.listenTo('orientationchange', () =>
            setTimeout(() => set({ portrait: window.innerHeight > window.innerWidth }), ORIENTATION_DELAY_MS),
          ),
        onChange: (change) => this.hooks.execute(this.hooks.HOOK.SCREEN_ORIENTATION_CHANGED, change),
      }),
    },
    storage: {
      test: active({
        androidOnly: true,
        interval: 60,
        test: async () => this.permission(await this.diagnostics.getExternalStorageAuthorizationStatus()),
      }),
      freeSpace: active({ interval: 600, test: () => this.files.getFreeDiskSpaceInGB() }),
    },
    keyboard: { shown: this.followHooks('KEYBOARD_SHOWN', 'KEYBOARD_HIDDEN') },
  };

  private followHooks(whenTrue: HookName, whenFalse: HookName): HardwarePassiveTest {
    return passive({
      listener: (set) => [
        this.hooks.register(whenTrue, () => set(true)),
        this.hooks.register(whenFalse, () => set(false)),
      ],
    });
  }

  /** An unset value counts as false. */
  private tell(whenTrue: HookName, whenFalse: HookName): (value: TestValue) => void {
    return (value) => this.hooks.execute(value ? whenTrue : whenFalse);
  }

  private listenTo(event: string, callback: (event: Event) => void): () => void {
    // The phone's bridge reports from outside of Angular's zone.
    const listener = (reported: Event) => this.zone.run(() => callback(reported));
    window.addEventListener(event, listener);
    return () => window.removeEventListener(event, listener);
  }

  private permission(status: string): { enabled: boolean; denied: boolean } {
    const { GRANTED, DENIED_ALWAYS } = this.diagnostics.PERMISSION_STATUS;
    return { enabled: status === GRANTED, denied: status === DENIED_ALWAYS };
  }

  private locationPermission(status: string): { authorized: boolean; denied: boolean } {
    const { enabled, denied } = this.permission(status);
    return { authorized: enabled || status === this.diagnostics.PERMISSION_STATUS.GRANTED_WHEN_IN_USE, denied };
  }

  /** What was asked before a report may be the state from before it. The report has it asked again. */
  private async isBluetoothOn(): Promise<TestValue> {
    const answer = await this.diagnostics.isBluetoothAvailable();
    const isOutdated = this.groups.bluetooth.enabled.refresh;
    return isOutdated ? (this.status.bluetooth.enabled ?? answer) : answer;
  }

  /** The state of calls can be watched only once the permission is there. */
  private async callPermission(): Promise<{ enabled: boolean; denied: boolean }> {
    const permission = this.permission(await this.diagnostics.areOutgoingCallsEnabled());
    if (permission.enabled && this.groups.calls.state.disabled) {
      this.groups.calls.state.disabled = false;
      service(HardwareWatcher).refreshPassiveTests();
    }
    return permission;
  }

  /** iPhones read tags on demand, so a reader that is there is switched on. */
  private async findNfc(): Promise<TestValue> {
    const available = await this.nfc.hasNFC();
    return this.platform.isIOS ? { available, enabled: available } : available;
  }
}
