import * as _ from 'core/utils/_';
import { LogEntry } from 'core/utils/log/LogEntry';

/** An entry as people read it: "19 | 15:20:01.123 | [W] …", in the phone's time zone. */
export function exportLine({ timestamp, log }: Pick<LogEntry, 'timestamp' | 'log'>): string {
  return `${_.formatMoment(timestamp, 'DD | HH:mm:ss.SSS')} | ${log}`;
}
