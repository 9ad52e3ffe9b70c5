import { alarmSetup } from 'core/module/alarm/alarmSetup';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { beaconSetup } from 'core/module/scannable/checkpoint/beacon/beaconSetup';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { Config } from 'core/utils/config/Config';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { NotificationSetup } from 'core/utils/notifications/NotificationSetup';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';

/**
 * What the features of the logged-in user need of his phone, in the order in which he is led through it. The phone watches
 * its Bluetooth from the login on; whether it has a tag reader may be known only when the list is read.
 */
export function setupGroups(): () => DependencyGroup[] {
  const groups: DependencyGroup[] = [];
  if (service(DeviceDAO).getSettings()?.gps.intervalInMs) {
    const location = service(LocationService);
    groups.push(...location.getDependencies(), ...location.getOptionalDependencies());
  }
  groups.push(...service(NotificationSetup).getDependencies());
  const hearsBeacons = service(BeaconDAO).list().length && !service(Config).stage.dev.disable.beacons;
  const beacons = hearsBeacons ? beaconSetup() : [];
  const tagReader = () => (service(HardwareStatus).nfc.available ? service(NFCService).getDependencies() : []);
  const alarms = alarmSetup();
  return () => [...groups, ...beacons, ...alarms, ...tagReader()];
}
