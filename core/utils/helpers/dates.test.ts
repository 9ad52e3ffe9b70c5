import { dayjs } from 'core/utils/helpers/dayjs';
import * as _ from 'core/utils/_';

describe('Dates and times', () => {
  // One hour ahead of UTC, two in summer.
  beforeEach(() => vi.stubEnv('TZ', 'Europe/Berlin'));
  afterEach(() => vi.unstubAllEnvs());

  const at = (time: string) => new Date(`2021-03-01T${time}+01:00`);

  it('shows an instant of any form in the zone of the phone', () => {
    const text = '2021-03-01T10:00:00';
    const instant = Date.UTC(2021, 2, 1, 10);
    for (const form of [text, `${text}Z`, '2021-03-01T12:00:00+02:00', instant, new Date(instant), dayjs.utc(text)]) {
      expect(_.timeWithoutSecondsString(form)).toBe('11:00');
      expect(_.formatMoment(form, 'HH:mm - DD.MM.YYYY', true)).toBe('10:00 - 01.03.2021');
    }
    expect(_.timeWithoutSecondsString('2021-07-01T10:00:00')).toBe('12:00');
  });

  it('rounds to the minute only when no seconds are shown', () => {
    expect(_.dateTimeString(at('10:14:31'))).toBe('01.03.2021 - 10:15');
    expect(_.dateTimeString(at('10:14:30.900'))).toBe('01.03.2021 - 10:14');
    expect(_.timeString(at('10:14:31'))).toBe('10:14:31');
    expect(_.dateString(at('23:59:31'))).toBe('02.03.2021');
  });

  it('writes an instant for the server in UTC, its milliseconds cut off', () => {
    expect(_.dateISOString(at('10:14:31.999'))).toBe('2021-03-01T09:14:31');
  });

  it.each([null, undefined, '', new Date(NaN), dayjs('nonsense')])('shows nothing for %s', (date) => {
    expect(_.dateString(date)).toBeUndefined();
  });

  it('groups by the day on which an instant falls for the user', () => {
    const local = dayjs.utc('2021-02-28T23:00:00').tz('Europe/Berlin');
    expect(_.removeTimeZoneInfo(local).toISOString()).toBe('2021-03-01T00:00:00.000Z');
    expect(_.toISOString(local)).toBe('2021-03-01T00:00:00');
  });

  it('writes durations beyond a day, and zero for what is no number', () => {
    expect([86_400_000, 360_005_000, 'soon', undefined].map((duration) => _.hours(duration))).toEqual([
      '24:00:00',
      '100:00:05',
      '00:00:00',
      '00:00:00',
    ]);
    expect([119_999, NaN].map((duration) => _.hoursWithoutSeconds(duration))).toEqual(['00:01', '00:00']);
    expect([1499, 1500].map((duration) => _.milliSecondsToSeconds(duration))).toEqual([1, 2]);
  });
});
