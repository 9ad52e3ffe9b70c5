/*
 * Pins down the timetable of queued requests through the public methods of `HTTPRequest`: how long
 * one rests after a failure, when it is given up, and which moment it stands for. The tests run on
 * the real clock, so times are set relative to now with some room on both sides.
 */
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/**
 * A negative `ms` gives a moment ahead: `ago(-9000)` is nine seconds from now.
 */
const ago = (ms: number) => new Date(Date.now() - ms).toISOString();
const request = (options: object, fields: object = {}) =>
  new HTTPRequest({ method: 'POST', url: 'http://server/', options: new HTTPReqOptions(options), ...fields });

describe('a queued request', () => {
  // Each row encloses the end of a pause: after one failure it lies between 9 and 11 seconds.
  it.each([
    [1, 9000, 11_000],
    [2, 49_000, 51_000],
    [3, 8 * MINUTE, 10 * MINUTE],
    [5, 8 * HOUR, 10 * HOUR],
    [6, 13 * HOUR, 15 * HOUR],
    [10, 23 * HOUR, 25 * HOUR],
  ])('that has failed %i times rests after %i ms and goes on after %i ms', (failCount, early, late) => {
    expect(request({ failCount }, { lastTry: ago(early) }).isBlocked()).toBe(true);
    expect(request({ failCount }, { lastTry: ago(-early) }).isBlocked()).toBe(true); // the clock was set back
    expect(request({ failCount }, { lastTry: ago(late) }).isBlocked()).toBe(false);
    expect(request({ failCount }, { lastTry: ago(early), resyncOnce: true }).isBlocked()).toBe(false);
  });

  it('is given up after the eleventh failure, not before', () => {
    expect(request({ failCount: 10 }).isValid()).toBe(true);
    expect(request({ failCount: 11 }).isValid()).toBe(false);
    // Even 1000 hours do not end the pause once the tries are used up.
    expect(request({ failCount: 11 }, { lastTry: ago(1000 * HOUR) }).isBlocked()).toBe(true);
  });

  it('waits for a moment that is near, but not for one that a changed clock has put far ahead', () => {
    expect(request({ firstTryTimestamp: Date.now() + 30_000 }).isDelayed()).toBe(true);
    expect(request({ firstTryTimestamp: Date.now() + 61_000 }).isDelayed()).toBe(false);
    expect(request({ firstTryTimestamp: Date.now() - 1000 }).isDelayed()).toBe(false);
  });

  it('stands for the moment when the user took his place in line', () => {
    const dependent = request({ ticketLineSpot: { timestamp: ago(2 * MINUTE) } });
    dependent.updateTimeStamp();
    // Precision -3 allows a difference of less than 500 ms.
    expect(Date.now() - dependent.options!.firstTryTimestamp!).toBeCloseTo(2 * MINUTE, -3);
  });
});
