import { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';
import { Time } from 'core/utils/time/Time';
import type { KeyOrText } from 'core/utils/translation/translate';

/** So long the phone may take to tell for the first time whether its Bluetooth is on. */
const FIRST_ANSWER_MS = 3000;

const settings = (action: () => unknown) => ({
  action,
  button: { title: 'OPEN_SETTINGS_SHORT' as KeyOrText, icon: 'settings-outline' },
});
const authorize = (action: () => unknown) => ({
  action,
  button: { title: 'AUTHORIZE' as KeyOrText, icon: 'logo-android' },
});

/** What the phone has to be set up for before it hears beacons. From now on it watches its Bluetooth. */
export function beaconSetup(): DependencyGroup[] {
  const diagnostics = service(DiagnosticService);
  const { bluetooth, bluetoothLE, location } = service(HardwareStatus);
  const watcher = service(HardwareWatcher);
  const { enabled, listener } = watcher.tests.bluetooth;
  listener.disabled = enabled.disabled = false;
  enabled.refresh = true;
  watcher.refreshPassiveTests();

  const isBluetoothOn = async () => {
    if (bluetooth.enabled === undefined) {
      await service(Time)
        .waitToLoad(bluetooth, 'enabled', FIRST_ANSWER_MS)
        .catch(() => undefined); // without an answer it counts as off
    }
    return bluetooth.enabled;
  };
  const watched = (fields: ConstructorParameters<typeof Dependency>[0]) => new Dependency({ ...fields, watch: true });
  return [
    new DependencyGroup({
      name: 'beacons',
      icon: 'bluetooth-outline',
      onChange: (passes) => void (enabled.fastRefreshPace = !passes),
      dependencies: [
        new Dependency({
          androidOnly: true,
          check: () => diagnostics.hasBluetoothLESupport(),
          failInstruction: 'BLUETOOTH_LE_NOT_AVAILABLE',
        }),
        watched({
          androidOnly: true,
          check: isBluetoothOn,
          failInstruction: 'BLUETOOTH_NEEDED_FOR_BEACONS',
          resolve: settings(() => diagnostics.switchToBluetoothSettings()),
        }),
        watched({
          androidOnly: true,
          check: () => !bluetoothLE.denied,
          failInstruction: 'BLUETOOTH_SCAN_PERMISSION_DENIED',
          resolve: settings(() => diagnostics.switchToSettings()),
        }),
        watched({
          androidOnly: true,
          check: () => bluetoothLE.authorized,
          failInstruction: 'BLUETOOTH_SCAN_PERMISSION_NEEDED',
          resolve: authorize(() => diagnostics.requestBluetoothAuthorization()),
        }),
        watched({ iosOnly: true, check: isBluetoothOn, failInstruction: 'BLUETOOTH_NEEDED_FOR_BEACONS' }),
        watched({
          androidOnly: true,
          check: () => !location.denied,
          failInstruction: 'LOCATION_SERVICES_DENIED_BY_USER',
        }),
        watched({
          androidOnly: true,
          check: () => location.authorized,
          failInstruction: 'LOCATION_PERMISSION_NEEDED_FOR_BEACONS',
          resolve: authorize(() => diagnostics.requestLocationAuthorization()),
        }),
        watched({
          androidOnly: true,
          check: () => location.enabled,
          failInstruction: 'LOCATION_SERVICES_NEEDED_FOR_BEACONS',
          resolve: settings(() => diagnostics.switchToLocationSettings()),
        }),
      ],
    }),
  ];
}
