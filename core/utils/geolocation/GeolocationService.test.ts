/*
 * Runs GeolocationService on a faked clock through one long test: a single fetch, then a watch,
 * then a navigation on top of it, then the end of both. The lists of fixes, uploads and heard
 * positions show what the phone was asked for and what was sent.
 */
import { TestBed } from '@angular/core/testing';
import { GeolocationPlugin } from 'core/utils/geolocation/GeolocationPlugin';
import { GeolocationService } from 'core/utils/geolocation/GeolocationService';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { POSITION_UPLOAD } from 'core/utils/tokens/POSITION_UPLOAD';

it('a phone without background tracking is asked once an interval, and sends each interval one position', async () => {
  vi.useFakeTimers();
  const [fixes, sent, heard]: [number[], Position[], Position[]] = [[], [], []];
  const getCurrentPosition = () => {
    fixes.push(Date.now());
    return Promise.resolve({ coords: { latitude: 51.3, longitude: 9.5 }, timestamp: Date.now() });
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: GeolocationPlugin, useValue: { getCurrentPosition, watchPosition: () => 0, clearWatch: () => null } },
      { provide: POSITION_UPLOAD, useValue: { pushPosition: (it: Position) => Promise.resolve(sent.push(it)) } },
    ],
  });
  const [geolocation, hooks] = [TestBed.inject(GeolocationService), TestBed.inject(HookService)];
  // Time passes in steps of 1 s with a TICK after each, so work that hangs on the hook runs in
  // step with the faked clock.
  const pass = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      await vi.advanceTimersByTimeAsync(1000);
      hooks.execute('TICK');
    }
  };
  geolocation.setPositionListener((position) => heard.push(position));
  await geolocation.fetchLocation(); // nobody is tracked: it stays on the phone
  expect([heard.length, sent.length]).toEqual([1, 0]);

  await vi.advanceTimersByTimeAsync(1);
  await geolocation.startWatching(30_000);
  await pass(95);
  // Intervals end at 30, 60 and 90 s; with one position at the start that makes four.
  expect(sent).toHaveLength(4);
  fixes.length = sent.length = 0;
  await geolocation.startNavigation();
  await expect(geolocation.startNavigation()).rejects.toBeDefined();
  await pass(60);
  expect(fixes.length).toBeGreaterThanOrEqual(9);
  // Navigation asks more often, but uploads keep to one per 30 s, so 60 s give two.
  expect(sent).toHaveLength(2);

  await geolocation.stopWatching();
  // stopWatching has ended the navigation as well, so there is nothing left to stop.
  await expect(geolocation.stopNavigation()).rejects.toBeDefined();
  fixes.length = 0;
  await pass(60);
  expect(fixes).toEqual([]);
  vi.useRealTimers();
});
