/*
 * Checks which set-up groups a logged-in user gets and when they are worked out. One stored beacon
 * switches the beacon part on, and missing device settings leave the location groups out.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { setupGroups } from 'core/start/setup';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';

it('the phone watches its Bluetooth from the login on, and may tell later that it has a tag reader', () => {
  TestBed.configureTestingModule({
    providers: [
      { provide: BeaconDAO, useValue: { list: () => [{}] } },
      { provide: DeviceDAO, useValue: { getSettings: () => undefined } },
    ],
  });
  // The watcher is fetched before `setupGroups` runs, to show that its Bluetooth test is off until
  // then.
  const { bluetooth } = TestBed.inject(HardwareWatcher).tests;
  expect(bluetooth.enabled.disabled).toBe(true);
  const groups = setupGroups();
  expect(bluetooth.enabled.disabled).toBe(false);
  // Set after `setupGroups` has returned: the tag reader is looked at on each call of the returned
  // function, so the group still turns up, last in the list.
  TestBed.inject(HardwareStatus).nfc.available = true;
  expect(groups().map(({ name }) => name)).toEqual(['notifications', 'beacons', 'nfc']);
});
