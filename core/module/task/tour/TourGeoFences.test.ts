import { TestBed } from '@angular/core/testing';
import { GeoFenceScanner } from 'core/module/scannable/checkpoint/geofence/GeoFenceScanner';
import { TourGeoFences } from 'core/module/task/tour/TourGeoFences';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';

describe('The geofences of a walk', () => {
  let steps: string[];
  let failures: string[];
  const settle = () => new Promise((resolve) => setTimeout(resolve));

  function watch(): { end: () => void; onFailure: ReturnType<typeof vi.fn> } {
    steps = [];
    const scanner = {
      startListening: async () => {
        steps.push('start');
        const failure = failures.shift();
        if (failure) throw await settle().then(() => failure);
      },
      stopListening: () => Promise.resolve(void steps.push('stop')),
    };
    TestBed.configureTestingModule({ providers: [{ provide: GeoFenceScanner, useValue: scanner }] });
    const onFailure = vi.fn();
    const listener = { onVisit: () => undefined, isExpected: () => true, onFailure };
    return { end: TestBed.inject(TourGeoFences).watch([], listener), onFailure };
  }

  it.each([
    { failure: NO_ANSWER, expected: ['start', 'stop', 'start'], isOver: false },
    { failure: 'Permission denied', expected: ['start', 'stop'], isOver: true },
  ])('are watched again after $failure: $expected', async ({ failure, expected, isOver }) => {
    failures = [failure];
    const { onFailure } = watch();
    await vi.waitFor(() => expect(steps).toEqual(expected));
    await settle();
    expect([steps, onFailure.mock.calls.length > 0]).toEqual([expected, isOver]);
  });

  it('end with it, however long the phone is silent', async () => {
    failures = Array.from({ length: 100 }, () => NO_ANSWER);
    const { end } = watch();
    await vi.waitFor(() => expect(steps.length).toBeGreaterThan(4));
    end();
    await settle();
    await settle();
    const count = steps.length;
    await settle();
    await settle();
    expect([steps.length, steps.at(-1)]).toEqual([count, 'stop']);
  });
});
