/*
 * Checks that TimePart steps hours round both ends of the clock and leaves text that is no time
 * unpadded.
 */
import { TimePart } from 'core/utils/dateUtils/TimePart';

describe('The hours of a time being typed', () => {
  it.each([
    ['23', 1, '00'],
    ['0', -1, '23'],
    ['9', 1, '10'],
    ['24', -1, '23'],
    ['7a', 1, '8'],
    ['30', 1, '31'],
    ['', 1, ''],
  ] as const)('"%s" stepped by %i reads "%s"', (text, by, result) => {
    // "7a" is parsed as 7 and becomes "8", not "08", as it was not valid before.
    const hours = new TimePart(text, 23);
    hours.step(by);
    expect(hours.text).toBe(result);
  });

  it.each(['24', '-1', '7a', '', '1e1', ' '])('"%s" are no hours', (text) => {
    const hours = new TimePart(text, 23);
    expect(hours.isValid).toBe(false);
    hours.pad();
    expect(hours.text).toBe(text);
  });
});
