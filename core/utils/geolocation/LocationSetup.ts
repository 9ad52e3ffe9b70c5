/*
 * Describes, as dependency groups, what must be in order on the phone before positions can be had,
 * each with a check, a failure text and mostly a button that resolves it. The checks read the
 * shared HardwareStatus live, while the actions go to the diagnostics or the Play Services plugin.
 * The required groups cover permission and location switch; the optional one covers the Play
 * Services version, which googleApiReady judges.
 */
import { Injectable, inject } from '@angular/core';
import { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { PlayServicesPlugin } from 'core/utils/geolocation/PlayServicesPlugin';
import { Log } from 'core/utils/log/Log';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { Device } from 'core/utils/platform/Device';
import { Platform } from 'core/utils/platform/Platform';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';
import type { KeyOrText } from 'core/utils/translation/translate';

/** Take the place of the general texts. */
export interface LocationTexts {
  /**
   * Each text falls back to its general one separately, so a caller may replace just one.
   */
  denied?: KeyOrText;
  notAuthorized?: KeyOrText;
  notEnabled?: KeyOrText;
}

/** Version 12.5.00, the first that tracks in the background and draws maps. */
export const REQUIRED_PLAY_SERVICES_VERSION = 12_500_000;

/** What the phone has to be set up for before it tells where it is. */
@Injectable({ providedIn: 'root' })
export class LocationSetup {
  private readonly diagnostics = inject(DiagnosticService);
  /**
   * Held by reference: the checks see changes only as long as the status object is updated in
   * place and not replaced.
   */
  private readonly location = inject(HardwareStatus).location;
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly playServices = inject(PlayServicesPlugin);
  private readonly watcher = inject(HardwareWatcher);

  getDependencies({ denied, notAuthorized, notEnabled }: LocationTexts = {}): DependencyGroup[] {
    const { isIOS } = this.platform;
    return [
      new DependencyGroup({
        name: 'location',
        icon: 'location-outline',
        // While the group fails, the test of the location switch runs at its fast pace, so a
        // change in the settings is noticed sooner; passing ends that.
        onChange: (passes) => void (this.watcher.tests.location.enabled.fastRefreshPace = !passes),
        dependencies: [
          new Dependency({
            watch: true,
            // Fails only on a recorded denial. A permission that is merely missing shows in the
            // next dependency, which has a button to ask for it.
            check: () => !this.location.denied,
            failInstruction: denied ?? 'LOCATION_SERVICES_DENIED_BY_USER',
          }),
          new Dependency({
            watch: true,
            check: () => this.location.authorized,
            failInstruction: notAuthorized ?? 'LOCATION_SERVICES_NOT_AUTHORIZED',
            resolve: {
              action: () => this.diagnostics.requestLocationAuthorization(),
              button: { title: 'AUTHORIZE', icon: isIOS ? 'settings-outline' : 'logo-android' },
            },
          }),
          new Dependency({
            watch: true,
            androidOnly: true,
            // Read at each check and not when the group is built, so the result follows the
            // switch.
            check: () => this.location.enabled,
            failInstruction: notEnabled ?? 'LOCATION_SERVICES_NOT_ENABLED',
            resolve: {
              action: () => this.diagnostics.switchToLocationSettings(),
              button: { title: 'OPEN_SETTINGS_SHORT', icon: 'settings-outline' },
            },
          }),
        ],
      }),
    ];
  }

  /** Its failure is final: the text tells to start the app anew after the update. */
  getOptionalDependencies(): DependencyGroup[] {
    return [
      new DependencyGroup({
        name: 'playServices',
        icon: 'caret-forward-outline',
        dependencies: [
          new Dependency({
            androidOnly: true,
            check: () => this.googleApiReady(),
            failInstruction: 'UPDATE_GOOGLE_PLAY_SERVICES',
            resolve: {
              action: async () => {
                await this.playServices.showUpdateDialog();
                // Reached only when the dialog call succeeds; a failure goes to whoever runs the
                // action.
                this.log.file.quiet('Update dialog showing');
              },
              button: { title: 'UPDATE_APPLICATION', icon: 'download-outline' },
            },
          }),
        ],
      }),
    ];
  }

  /** A version that was not read yet is no old one: nobody is sent to an update for it. */
  googleApiReady(): boolean {
    const { playServices } = Device.installedVersion;
    // On Android 12_499_999 fails, while 12_500_000 and an unread version pass. The undefined test
    // must precede the comparison, which would be false for undefined.
    return this.platform.isIOS || playServices === undefined || playServices >= REQUIRED_PLAY_SERVICES_VERSION;
  }
}
