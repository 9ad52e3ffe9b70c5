import { beaconSetup } from 'core/module/scannable/checkpoint/beacon/beaconSetup';
import { BootstrapPluginWatcher } from 'core/utils/bootstrap/setup/BootstrapPluginWatcher';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

type Answer = (answer: unknown) => void;

const SLOW_MS = 400;

describe('the set-up for beacons', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    service(HookService).execute('RESET_APP');
    vi.useRealTimers();
    putPhoneAway();
  });

  it.each([true, false])('tells nothing before the phone has told whether its Bluetooth is on: %s', async (isOn) => {
    const granted = { BLUETOOTH_SCAN: 'GRANTED', BLUETOOTH_CONNECT: 'GRANTED' };
    const diagnostic = {
      isBluetoothAvailable: (ok: Answer) => setTimeout(() => ok(isOn), SLOW_MS),
      hasBluetoothLESupport: (ok: Answer) => ok(true),
      getBluetoothAuthorizationStatuses: (ok: Answer) => ok(granted),
      getLocationAuthorizationStatus: (ok: Answer) => ok('GRANTED'),
      isLocationEnabled: (ok: Answer) => ok(true),
      registerBluetoothStateChangeHandler: () => undefined,
      registerLocationStateChangeHandler: () => undefined,
    };
    pickUpPhone('android', { 'cordova.plugins.diagnostic': diagnostic });
    const hooks = service(HookService);
    const watcher = service(HardwareWatcher);
    phoneIsReady();
    watcher.init();
    setInterval(() => hooks.execute('TICK'), 1000);
    await vi.advanceTimersByTimeAsync(2000);

    const told: boolean[] = [];
    new BootstrapPluginWatcher(beaconSetup).start({ onChange: (allPass) => told.push(allPass) });
    await vi.advanceTimersByTimeAsync(10_000);
    expect(told).toEqual([isOn]);
  });
});
