/*
 * Turns a server record into DeviceSettings, with the developer values of Config.stage laid over
 * what the server sent. Tracking and alarm are prepared by a private method each; the merged alarm
 * record then goes through mapAlarmProfile, which computes its times. An undefined developer value
 * leaves the server's value as it is.
 */
import { Injectable, inject } from '@angular/core';
import { DeviceSettings, TrackingSettings } from 'core/module/device/DeviceSettings';
import type { AlarmProfileRecord, DeviceSettingsRecord } from 'core/module/device/DeviceSettingsRecord';
import { mapAlarmProfile } from 'core/module/device/mapAlarmProfile';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { Platform } from 'core/utils/platform/Platform';

const USUAL_INTERVAL_S = 30;
const DEVELOPER_INTERVAL_S = 5;

/** Makes the settings of what the server sent and of what a developer wants instead. */
@Injectable({ providedIn: 'root' })
export class DeviceSettingsMapper {
  private readonly config = inject(Config);
  private readonly platform = inject(Platform);

  map(record: DeviceSettingsRecord): DeviceSettings {
    const { debug, dev } = this.config.stage;
    const profile = this.alarmProfileOf(record);
    // The forms flag of a developer wins even when it is false, because ?? passes on only null and
    // undefined. Otherwise one non-empty list, modules or addons, is enough.
    return new DeviceSettings({
      gps: this.trackingOf(record),
      alarmprofile: profile && mapAlarmProfile(profile, debug),
      isAdmin: record.admin,
      hasFormsModule: dev.mock.flags.formsModule ?? (!_.isEmpty(record.modules) || !_.isEmpty(record.addons)),
      feedbackRequested: record.force_feedback,
    });
  }

  private trackingOf({ gps }: DeviceSettingsRecord): TrackingSettings {
    const { trackUser } = this.config.stage.dev.location.flags;
    const tracking: TrackingSettings = { ...gps };
    // False switches off a tracking that the server wants; true switches it on and sets 5 seconds,
    // which become 5000 ms below.
    if (trackUser !== undefined) tracking.active = trackUser;
    if (trackUser) tracking.interval = DEVELOPER_INTERVAL_S;
    if (tracking.active !== true) return tracking;
    const seconds = typeof tracking.interval === 'number' ? tracking.interval : USUAL_INTERVAL_S;
    return { ...tracking, intervalInMs: seconds * 1000 };
  }

  private alarmProfileOf({ alarmprofile }: DeviceSettingsRecord): AlarmProfileRecord | undefined {
    const { timeAlarmInSec, warningInSec, button, phone, requiresConfirmation, technicalAlarm } =
      this.config.stage.dev.mock.alarm;
    // An iPhone lets no app raise an alarm from the background.
    const given = this.platform.isIOS ? undefined : alarmprofile;
    // Only the time alarm can create a profile without the server's; a mocked button or phone
    // alone does not.
    if (!given && timeAlarmInSec === undefined) return undefined;

    const wanted: AlarmProfileRecord = {
      timeAlarmDuration: timeAlarmInSec === undefined ? undefined : timeAlarmInSec / 60,
      preAlarm: warningInSec,
      alertButton: button,
      alarmPhone: phone,
      requiresConfirmation,
      checkConnection: technicalAlarm,
    };
    // Undefined values must go before the spread, or they would erase the server's: with only
    // `button` mocked, a timeAlarmDuration of 10 stays 10.
    return { ...given, ..._.pickBy(wanted, (value) => value !== undefined) };
  }
}
