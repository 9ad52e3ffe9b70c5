/*
 * Gives the types of the phone's diagnostics facility, as DiagnosticService calls it. Most members
 * take a callback for the answer and one for the failure; handlers and settings pages have shapes
 * of their own.
 */
import { Failure, Success } from 'core/utils/plugin/callbacks';

/**
 * The answer comes through one of the callbacks, never as a returned value.
 */
type Ask<Answer = void> = (ok: Success<Answer>, err: Failure) => void;
/**
 * The handler is optional because a call without one clears it.
 */
type Handler<Value> = (handler?: Success<Value>) => void;

export type BluetoothPermission = 'BLUETOOTH_SCAN' | 'BLUETOOTH_CONNECT';

/** The phone's diagnostics facility. Some members exist on one platform only. */
export interface Diagnostics {
  switchToSettings: Ask;
  /**
   * Spelled out, as Ask has no place for a third argument.
   */
  getPermissionAuthorizationStatus(ok: Success<string>, err: Failure, permission: string): void;
  requestRuntimePermission(ok: Success<string>, err: Failure, permission: string): void;
  registerPermissionRequestCompleteHandler: Handler<unknown>;
  getRemoteNotificationTypes: Ask<unknown>;
  getRemoteNotificationsAuthorizationStatus: Ask<string>;
  isRemoteNotificationsEnabled: Ask<boolean>;
  /**
   * With omitRegistration the user is asked, but the phone is not registered for push messages.
   */
  requestRemoteNotificationsAuthorization(ok: Success, err: Failure, types: string[], omitRegistration: boolean): void;
  getCurrentBatteryLevel: Ask<number>;
  getMotionAuthorizationStatus: Ask<string>;
  requestMotionAuthorization: Ask<string>;
  isBluetoothAvailable: Ask<boolean>;
  hasBluetoothLESupport: Ask<boolean>;
  registerBluetoothStateChangeHandler: Handler<string>;
  requestBluetoothAuthorization(ok: Success<unknown>, err: Failure, permissions: BluetoothPermission[]): void;
  /**
   * Typed as present although some phones lack it, so test for it before calling.
   */
  getBluetoothAuthorizationStatuses: Ask<Record<BluetoothPermission, string>>;
  registerLocationStateChangeHandler: Handler<string>;
  getLocationAuthorizationStatus: Ask<string>;
  isLocationAuthorized: Ask<boolean>;
  requestLocationAuthorization: Ask<string>;
  getLocationMode: Ask<string>;
  isLocationEnabled: Ask<boolean>;
  registerNFCStateChangeHandler: Handler<string>;
  isNFCPresent: Ask<boolean>;
  isNFCEnabled: Ask<boolean>;
  isNFCAvailable: Ask<boolean>;
  getExternalStorageAuthorizationStatus: Ask<string>;
  requestExternalStorageAuthorization: Ask<string>;
  isExternalStorageAuthorized: Ask<boolean>;
  // These open a page of the system's settings and never answer.
  switchToBluetoothSettings(): void;
  switchToLocationSettings(): void;
  switchToNFCSettings(): void;
  switchToNotificationSettings(): void;
}
