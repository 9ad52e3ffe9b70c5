/*
 * Checks how a server record becomes DeviceSettings: the tracking interval, the forms flag and the
 * times of the alarms. Each case runs the real mapper through `map`, together with mapAlarmProfile
 * and the AlarmProfile model behind it. Cases that need a developer setting or another platform
 * change Config or the fake phone before they map.
 */
import { DeviceSettingsMapper } from 'core/module/device/DeviceSettingsMapper';
import { AlarmProfileRecord, DeviceSettingsRecord } from 'core/module/device/DeviceSettingsRecord';
import { Config } from 'core/utils/config/Config';
import { service } from 'core/utils/service';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

const map = (record: DeviceSettingsRecord) => service(DeviceSettingsMapper).map(record);

describe('The settings of a phone', () => {
  afterEach(putPhoneAway);

  // Without an interval the usual 30 seconds apply. With tracking off the server's 12 seconds
  // yield no intervalInMs, and a null record counts as off.
  it.each<[DeviceSettingsRecord['gps'], number | undefined]>([
    [{ active: true }, 30_000],
    [{ active: true, interval: 12 }, 12_000],
    [{ active: false, interval: 12 }, undefined],
    [null, undefined],
  ])('with the tracking %j send a position every %s ms', (gps, intervalInMs) => {
    expect(map({ gps }).gps.intervalInMs).toBe(intervalInMs);
  });

  it.each([
    [{ modules: [] }, false],
    [{ modules: [], addons: ['forms'] }, true],
    [{ modules: { forms: {} } }, true],
    [{}, false],
  ])('with %j have forms: %s', (record, hasFormsModule) => {
    expect(map(record).hasFormsModule).toBe(hasFormsModule);
  });

  it.each<[AlarmProfileRecord, number | undefined, number | undefined]>([
    [{ timeAlarmDuration: 1, preAlarm: 20 }, 60_000, 30_000],
    [{ timeAlarmDuration: 0.5 }, 60_000, 30_000],
    [{ timeAlarmDuration: 2, preAlarm: 100 }, 120_000, 30_000],
    [{ timeAlarmDuration: 10 }, 600_000, 570_000],
    [{ timeAlarmDuration: null, preAlarm: 20 }, undefined, undefined],
  ])('with the alarm %j raise it after %s ms and warn after %s', (alarmprofile, tilAlarmInMs, tilWarningInMs) => {
    // With debug on, the warning is not cut to fit the alarm: the third row would then warn after
    // 120,000 - 100,000 = 20,000 ms instead of 30,000.
    service(Config).stage.debug = false;
    expect(map({ alarmprofile }).alarmprofile!.timeAlarm).toEqual({ tilAlarmInMs, tilWarningInMs });
  });

  it('watch the connection only together with the user', () => {
    const technicalAlarm = (timeAlarmDuration?: number) =>
      map({ alarmprofile: { timeAlarmDuration, checkConnection: true } }).alarmprofile!.technicalAlarm.tilAlarmInMs;
    expect(technicalAlarm(10)).toBe(300_000);
    // Without a duration mapAlarmProfile returns early and drops checkConnection.
    expect(technicalAlarm()).toBeUndefined();
  });

  it('hold no phone number that is none', () => {
    expect(map({ alarmprofile: { alarmPhone: '11' } }).alarmprofile!.alarmPhone).toBeUndefined();
    expect(map({ alarmprofile: { alarmPhone: '110' } }).alarmprofile!.alarmPhone).toBe('110');
  });

  it('on an iPhone have an alarm only for developers', () => {
    pickUpPhone('ios');
    expect(map({ alarmprofile: { timeAlarmDuration: 5 } }).alarmprofile).toBeUndefined();
    // 90 seconds become 1.5 minutes in the record and 90,000 ms in the profile, even though the
    // server sent none.
    service(Config).stage.dev.mock.alarm.timeAlarmInSec = 90;
    expect(map({}).alarmprofile?.timeAlarm.tilAlarmInMs).toBe(90_000);
  });
});
