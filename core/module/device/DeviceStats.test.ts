/*
 * Runs the reports against a fake clock, a fake Android phone and a DeviceDAO that only records
 * calls. Hardware changes and logins are played through HookService, as in the app, and the number
 * of updateStatus calls shows which of them led to a report.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { startDeviceReports } from 'core/module/device/DeviceStats';
import { HookService } from 'core/utils/HookService';
import { Device } from 'core/utils/platform/Device';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

/**
 * Each report fails, so the tests also run through the catch in report().
 */
const updateStatus = vi.fn(() => Promise.reject(new Error('no connection')));

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  pickUpPhone('android');
  TestBed.configureTestingModule({ providers: [{ provide: DeviceDAO, useValue: { updateStatus } }] });
  // The id is static and would outlive a test; start() has to wait for it afresh.
  Device.uuid = undefined;
});

afterEach(() => {
  vi.useRealTimers();
  putPhoneAway();
  Device.uuid = undefined;
});

describe('The control centre', () => {
  const change = (type: string) => service(HookService).execute('HARDWARE_UPDATE', { type });

  it('learns of every change, of the battery once a minute, and of every login', async () => {
    startDeviceReports();
    Device.uuid = 'phone-1';
    // Covers the 3000 ms before the first report, with some room for noticing the id.
    await vi.advanceTimersByTimeAsync(3200);
    expect(updateStatus).not.toHaveBeenCalled(); // nothing is measured yet

    const status = service(HardwareStatus);
    Object.assign(status.battery, { level: 70 });
    Object.assign(status.location, { ready: false });
    Object.assign(status.nfc, { enabled: true });
    // Counts only the calls made while `act` runs, which works because report() calls updateStatus
    // without awaiting anything first.
    const reportsAfter = (act: () => void) => {
      updateStatus.mockClear();
      act();
      return updateStatus.mock.calls.length;
    };
    expect(reportsAfter(() => change('battery.level'))).toBe(1);
    expect(updateStatus).toHaveBeenCalledWith('phone-1', 70, false, true);
    await vi.advanceTimersByTimeAsync(30_000);
    expect(reportsAfter(() => change('battery.level'))).toBe(0);
    expect(reportsAfter(() => change('battery.plugged'))).toBe(1);
    expect(reportsAfter(() => change('screen.on'))).toBe(0);
    expect(reportsAfter(() => service(HookService).execute('LOGIN_COMPLETE'))).toBe(1);
    // Now 61 seconds after the last battery report. The login report in between did not restart
    // the minute.
    await vi.advanceTimersByTimeAsync(31_000);
    expect(reportsAfter(() => change('battery.level'))).toBe(1);
  });

  it('hears nothing of a phone without an id', async () => {
    startDeviceReports();
    await vi.advanceTimersByTimeAsync(11_000);
    Device.uuid = 'too late';
    // Once the wait for the id has failed, start() has returned without registering its hooks, so
    // neither a late id nor a login leads to a report.
    service(HookService).execute('LOGIN_COMPLETE');
    expect(updateStatus).not.toHaveBeenCalled();
  });
});
