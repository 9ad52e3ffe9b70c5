import dayjs from 'dayjs';
import timezone from 'dayjs/plugin/timezone';
import utc from 'dayjs/plugin/utc';

// Import the date library from here: its plugins are in place then.
dayjs.extend(utc);
dayjs.extend(timezone);

export type { Dayjs } from 'dayjs';
export { dayjs };
