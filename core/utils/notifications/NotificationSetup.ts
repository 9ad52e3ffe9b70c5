/*
 * Describes, as one group of checks with remedies, what must hold before the phone shows
 * notifications. On Android canAsk splits the work: while the app may still ask, the second check
 * can fail and offers the question; afterwards the third takes over and leads to the settings. ask
 * flips that switch through wasAsked.
 */
import { Injectable, inject } from '@angular/core';
import { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { FirebasePlugin } from 'core/utils/notifications/FirebasePlugin';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { Device } from 'core/utils/platform/Device';
import { Platform } from 'core/utils/platform/Platform';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';

/** The first Android that asks the user. */
const ASKS_SINCE_ANDROID = 13;

/** What the phone has to be set up for before it shows notifications. */
@Injectable({ providedIn: 'root' })
export class NotificationSetup {
  private readonly diagnostics = inject(DiagnosticService);
  private readonly firebase = inject(FirebasePlugin);
  private readonly platform = inject(Platform);
  /**
   * Held by reference: the checks see a change because it is made in this object, not by putting
   * another in its place.
   */
  private readonly status = inject(HardwareStatus).notification;
  private readonly watcher = inject(HardwareWatcher);
  /** An Android phone asks once; afterwards only its settings help. */
  private wasAsked = false;

  getDependencies(): DependencyGroup[] {
    return [
      new DependencyGroup({
        name: 'notifications',
        icon: 'notifications-outline',
        // While the group fails, both platforms' watchers refresh fast, so that a change by the
        // user is noticed soon.
        onChange: (passes) => {
          const { android, ios } = this.watcher.tests.notification;
          android.fastRefreshPace = ios.fastRefreshPace = !passes;
        },
        dependencies: [
          new Dependency({
            watch: true,
            iosOnly: true,
            check: () => !this.status.denied,
            failInstruction: 'NOTIFICATION_SERVICES_DENIED',
          }),
          new Dependency({
            watch: true,
            // On Android 14, not asked yet and with notifications off, this one fails. After ask
            // it passes and the Android check below fails instead, so the two never fail together.
            check: () => !this.canAsk() || this.status.enabled,
            failInstruction: 'NOTIFICATION_SERVICES_NOT_AUTHORIZED',
            resolve: {
              action: () => this.ask(),
              button: { title: 'AUTHORIZE', icon: this.platform.isIOS ? 'settings-outline' : 'logo-android' },
            },
          }),
          new Dependency({
            watch: true,
            androidOnly: true,
            check: () => this.canAsk() || this.status.enabled,
            failInstruction: 'NOTIFICATION_SERVICES_DENIED',
            resolve: {
              action: () => this.diagnostics.switchToNotificationSettings(),
              button: { title: 'OPEN_SETTINGS_SHORT', icon: 'settings-outline' },
            },
          }),
        ],
      }),
    ];
  }

  private canAsk(): boolean {
    if (this.platform.isIOS) return true;
    // "13.1" gives 13. A missing version gives NaN, which fails the comparison, so the user is
    // sent to the settings.
    const version = parseInt(Device.installedVersion.platform ?? '');
    return this.firebase.isInstalled() && version >= ASKS_SINCE_ANDROID && !this.wasAsked;
  }

  private ask(): Promise<unknown> {
    // Set before the request, so it counts whatever the answer is. It lives in memory and starts
    // anew with the app.
    this.wasAsked = true;
    // On Android canAsk already demands the plugin, so the way below serves iPhones without it.
    if (this.firebase.isInstalled()) return this.firebase.requestPermission();
    return this.diagnostics.requestRemoteNotificationsAuthorization();
  }
}
