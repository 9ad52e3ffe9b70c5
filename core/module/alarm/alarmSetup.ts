import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { OverlayPlugin } from 'core/utils/phone/OverlayPlugin';
import { Device } from 'core/utils/platform/Device';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';

const FIRST_ANDROID_THAT_ASKS = 10;

/** What the phone has to allow before an alarm can show itself, and call somebody. */
export function alarmSetup(): DependencyGroup[] {
  const profile = service(DeviceDAO).getSettings()?.alarmprofile;
  if (!profile) return [];
  return profile.alarmPhone ? [overlayGroup(), callsGroup()] : [overlayGroup()];
}

function overlayGroup(): DependencyGroup {
  const overlay = service(OverlayPlugin);
  return new DependencyGroup({
    name: 'alarm-overlay',
    icon: 'layers-outline',
    dependencies: [
      new Dependency({
        watch: true,
        skipOnResolve: true,
        androidOnly: true,
        check: () => {
          const android = parseInt(Device.installedVersion.platform ?? '');
          return android < FIRST_ANDROID_THAT_ASKS || !overlay.isInstalled() || overlay.canOverlayScreen();
        },
        failInstruction: 'OVERLAY_PERMISSION_NEEDED',
        resolve: {
          action: () => overlay.openOverlaySetting(),
          button: { title: 'OPEN_SETTINGS_SHORT', icon: 'settings-outline' },
        },
      }),
    ],
  });
}

function callsGroup(): DependencyGroup {
  const { calls } = service(HardwareStatus);
  const test = service(HardwareWatcher).tests.calls.authorized;
  test.refresh = true; // what was granted since the last look counts
  return new DependencyGroup({
    name: 'alarm-calls',
    icon: 'call-outline',
    onChange: (passes) => void (test.fastRefreshPace = !passes && !calls.denied),
    dependencies: [
      new Dependency({
        watch: true,
        androidOnly: true,
        check: () => !calls.denied,
        failInstruction: 'CALL_PERMISSIONS_DENIED',
      }),
      new Dependency({
        watch: true,
        androidOnly: true,
        check: () => calls.enabled,
        failInstruction: 'CALL_PERMISSIONS_NOT_AUTHORIZED',
        resolve: {
          action: () => service(DiagnosticService).requestOutgoingCalls(),
          button: { title: 'AUTHORIZE', icon: 'logo-android' },
        },
      }),
    ],
  });
}
