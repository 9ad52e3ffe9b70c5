/*
 * Wraps the callbacks of the phone's diagnostics facility into promises and evens out the
 * differences between platforms and package versions. Plain questions go through ask, those with
 * further arguments through askBy, and settings pages that give no answer through openSettings.
 * State handlers go through handOver, which gives back the way to clear them. The status texts are
 * chosen in the constructor and may be corrected once the package version is known.
 */
import { Injectable, inject } from '@angular/core';
import { BluetoothPermission, Diagnostics } from 'core/utils/permissions/Diagnostics';
import { ANDROID_STATUS, IOS_STATUS, LocationMode, PermissionStatus } from 'core/utils/permissions/permissionStatus';
import { Platform } from 'core/utils/platform/Platform';
import { Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';
import { Time } from 'core/utils/time/Time';
import { VersionService } from 'core/utils/update/VersionService';

const CALL_PHONE = 'CALL_PHONE';
const BLUETOOTH_PERMISSIONS: BluetoothPermission[] = ['BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT'];

/**
 * Each value becomes part of a member's name, "NFC" giving switchToNFCSettings, so the spelling
 * must match Diagnostics.
 */
type SettingsPage = 'Bluetooth' | 'Location' | 'NFC' | 'Notification';

/** The app's one door to permissions, switches and settings screens of the phone. */
@Injectable({ providedIn: 'root' })
export class DiagnosticService extends PluginManager<Diagnostics> {
  /**
   * One entry may still change after start-up. Read it when comparing, and do not keep copies of
   * its texts.
   */
  readonly PERMISSION_STATUS: PermissionStatus;
  /**
   * Stays undefined on iOS.
   */
  readonly LOCATION_MODE?: typeof LocationMode;
  private readonly platform = inject(Platform);

  constructor() {
    super({
      PLUGIN_PATH: 'cordova.plugins.diagnostic',
      PLUGIN_NAME: 'DiagnosticPlugin',
      // Here a person answers.
      limitsMs: {
        switchToSettings: NO_LIMIT,
        requestRuntimePermission: NO_LIMIT,
        requestRemoteNotificationsAuthorization: NO_LIMIT,
        requestMotionAuthorization: NO_LIMIT,
        requestBluetoothAuthorization: NO_LIMIT,
        requestLocationAuthorization: NO_LIMIT,
        requestExternalStorageAuthorization: NO_LIMIT,
      },
    });
    // A copy, because adaptToOlderPhones writes to it; otherwise the shared constant would change.
    // The platform field can be used here because fields are set as soon as super returns.
    this.PERMISSION_STATUS = { ...(this.platform.isIOS ? IOS_STATUS : ANDROID_STATUS) };
    if (!this.platform.isIOS) this.LOCATION_MODE = LocationMode;
    // Not waited for, so the service is usable before the version is known. inject has to be
    // called here, while the constructor runs, and not in a later callback.
    this.adaptToOlderPhones(inject(VersionService), inject(Time));
  }

  /**
   * As arrow functions in fields, these can be passed on as callbacks without losing this.
   */
  switchToSettings = () => this.ask('switchToSettings');
  switchToBluetoothSettings = () => this.openSettings('Bluetooth');
  switchToLocationSettings = () => this.openSettings('Location');
  switchToNFCSettings = () => this.openSettings('NFC');
  switchToNotificationSettings = () => this.openSettings('Notification');

  areOutgoingCallsEnabled(): Promise<string> {
    // The permission's name has to follow the two callbacks, hence askBy with a call of its own.
    return this.askBy('getPermissionAuthorizationStatus', (member, ok, err) => member(ok, err, CALL_PHONE));
  }

  requestOutgoingCalls(): Promise<string> {
    return this.askBy('requestRuntimePermission', (member, ok, err) => member(ok, err, CALL_PHONE));
  }

  /** Runs whenever the user has answered a permission request (Android). */
  registerPermissionRequestCompleteHandler(handler: () => void): void {
    // Does nothing on other platforms. Unlike the state handlers below, it gives back no function
    // to clear it.
    if (this.platform.isAndroid) this.ex('registerPermissionRequestCompleteHandler')(handler);
  }

  getRemoteNotificationTypes = () => this.ask('getRemoteNotificationTypes');
  getRemoteNotificationsAuthorizationStatus = () => this.ask('getRemoteNotificationsAuthorizationStatus');
  isRemoteNotificationsEnabled = () => this.ask('isRemoteNotificationsEnabled');

  /** Asks the user only; the phone is registered for push messages elsewhere. */
  requestRemoteNotificationsAuthorization(): Promise<void> {
    return this.askBy('requestRemoteNotificationsAuthorization', (member, ok, err) =>
      member(ok, err, ['alert', 'sound', 'badge'], true),
    );
  }

  getCurrentBatteryLevel = () => this.ask('getCurrentBatteryLevel');
  getMotionAuthorizationStatus = () => this.ask('getMotionAuthorizationStatus');
  requestMotionAuthorization = () => this.ask('requestMotionAuthorization');

  isBluetoothAvailable = () => this.ask('isBluetoothAvailable');
  /**
   * Off Android the answer is true at once, without asking the phone.
   */
  hasBluetoothLESupport = () => (this.platform.isAndroid ? this.ask('hasBluetoothLESupport') : Promise.resolve(true));

  requestBluetoothAuthorization(): Promise<unknown> {
    // Both permissions go into one request.
    return this.askBy('requestBluetoothAuthorization', (member, ok, err) => member(ok, err, BLUETOOTH_PERMISSIONS));
  }

  /** Phones without this question grant both at installation. */
  async getBluetoothAuthorizationStatuses(): Promise<Record<BluetoothPermission, string>> {
    // The first test matters: a facility that is missing altogether must not pass for a grant. In
    // that case ask deals with it.
    if (this.isInstalled() && this.isMissing('getBluetoothAuthorizationStatuses')) {
      return { BLUETOOTH_CONNECT: 'GRANTED', BLUETOOTH_SCAN: 'GRANTED' };
    }
    return this.ask('getBluetoothAuthorizationStatuses');
  }

  getLocationAuthorizationStatus = () => this.ask('getLocationAuthorizationStatus');
  isLocationAuthorized = () => this.ask('isLocationAuthorized');
  requestLocationAuthorization = () => this.ask('requestLocationAuthorization');
  getLocationMode = () => this.ask('getLocationMode');
  isLocationEnabled = () => this.ask('isLocationEnabled');

  isNFCPresent = () => this.ask('isNFCPresent');
  /**
   * A browser counts as switched on, so that nothing there waits for NFC.
   */
  isNFCEnabled = () => (this.platform.isBrowser ? Promise.resolve(true) : this.ask('isNFCEnabled'));
  isNFCAvailable = () => this.ask('isNFCAvailable');

  getExternalStorageAuthorizationStatus = () => this.ask('getExternalStorageAuthorizationStatus');
  requestExternalStorageAuthorization = () => this.ask('requestExternalStorageAuthorization');
  isExternalStorageAuthorized = () => this.ask('isExternalStorageAuthorized');

  // The phone keeps one handler for each kind; these give the function that clears it.
  registerBluetoothStateChangeHandler = (handler: Success<string>) =>
    this.handOver('registerBluetoothStateChangeHandler', handler);
  /** Android hands over the location mode, iOS the permission's status. */
  registerLocationStateChangeHandler = (handler: Success<string>) =>
    this.handOver('registerLocationStateChangeHandler', handler);
  registerNFCStateChangeHandler = (handler: Success<string>) => this.handOver('registerNFCStateChangeHandler', handler);

  /**
   * Calling the member without a handler clears the one the phone holds. As there is one place for
   * each kind, a second registration replaces the first, and the function given back clears
   * whichever is there.
   */
  private handOver(
    member:
      'registerBluetoothStateChangeHandler' | 'registerLocationStateChangeHandler' | 'registerNFCStateChangeHandler',
    handler: Success<string>,
  ): () => void {
    this.ex(member)(handler);
    return () => void this.ex(member)();
  }

  /** These pages never answer, so the call is the answer. iOS has one page for all of an app's settings. */
  private async openSettings(page: SettingsPage): Promise<void> {
    // Bluetooth and Notification are still tried by their own members on iOS, and reject if the
    // phone lacks them.
    if (this.platform.isIOS && (page === 'Location' || page === 'NFC')) return this.switchToSettings();
    await new Promise<void>((resolve, reject) => {
      // For a missing member ex calls reject. The resolve that follows then changes nothing, since
      // a promise settles once.
      this.ex(`switchTo${page}Settings`, reject)();
      resolve();
    });
  }

  /** Phones with an older package answer other texts for refusals. */
  private adaptToOlderPhones(versions: VersionService, time: Time): void {
    // Runs on its own after construction; until it ends, the current texts hold on older packages
    // too.
    time.waitToLoad(versions, 'baseVersion').then(
      () => {
        // With 8.0.9 an iPhone gets 'denied' for DENIED_ALWAYS, and any other platform 'DENIED'
        // for DENIED_ONCE. From 8.1.0 on nothing changes.
        if (versions.isBaseVersionAtLeast('8.1.0')) return;
        if (this.platform.isIOS) this.PERMISSION_STATUS.DENIED_ALWAYS = 'denied';
        else this.PERMISSION_STATUS.DENIED_ONCE = 'DENIED';
      },
      () => undefined, // without a version the texts of today's phones hold
    );
  }
}
