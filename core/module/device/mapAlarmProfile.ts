import { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import type { AlarmProfileRecord } from 'core/module/device/DeviceSettingsRecord';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const SHORTEST_TIME_ALARM = MINUTE;
/** Nobody can answer a warning in less. It is also the least time before the first warning. */
const SHORTEST_WARNING = 30 * SECOND;
const TECHNICAL_ALARM = { tilAlarmInMs: 5 * MINUTE, tilWarningInMs: MINUTE };

/** `anyWarning` lets developers have a warning that begins right away. */
export function mapAlarmProfile(record: AlarmProfileRecord, anyWarning: boolean): AlarmProfile {
  const { timeAlarmDuration, preAlarm, checkConnection, ...others } = record;
  if (typeof timeAlarmDuration !== 'number') return new AlarmProfile(others);

  const tilAlarmInMs = Math.max(timeAlarmDuration * MINUTE, SHORTEST_TIME_ALARM);
  let warning = Math.max(typeof preAlarm === 'number' ? preAlarm * SECOND : 0, SHORTEST_WARNING);
  if (!anyWarning) warning = Math.min(warning, tilAlarmInMs - SHORTEST_WARNING);
  return new AlarmProfile({
    ...others,
    timeAlarm: { tilAlarmInMs, tilWarningInMs: tilAlarmInMs - warning },
    ...(checkConnection === true && { technicalAlarm: { ...TECHNICAL_ALARM } }),
  });
}
