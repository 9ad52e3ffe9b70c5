import type { Dayjs } from 'dayjs';
import * as _ from 'core/utils/_';
import { dayjs } from 'core/utils/helpers/dayjs';

/** What a clock on the user's wall shows at this instant, as if it were UTC: for grouping by day. */
export function wallClock(iso: string): Dayjs {
  return _.removeTimeZoneInfo(dayjs.utc(iso).local());
}
