import { TestBed } from '@angular/core/testing';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { GeoFenceScanner } from 'core/module/scannable/checkpoint/geofence/GeoFenceScanner';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';

const LATITUDE = 51.3;
const METRES_PER_DEGREE = 111_194.93;
const fence = (radius: number, name = 'Yard') =>
  new CircularGeoFence({ name, radius, latitude: LATITUDE, longitude: 9.5 });
const position = (metres: number, accuracy?: number) =>
  new Position({
    latitude: LATITUDE + metres / METRES_PER_DEGREE,
    longitude: 9.5,
    accuracy,
    recordedTimestamp: Date.now(),
  });

describe('a geofence', () => {
  let visits: string[];
  let native: string[];
  let scanner: GeoFenceScanner;

  beforeEach(() => {
    [visits, native] = [[], []];
    const note = (what: string) => () => Promise.resolve(void native.push(what));
    const locations = {
      isActive: true,
      addGeofences: note('add'),
      addGeofence: note('add'),
      removeGeofence: note('remove'),
      removeGeofences: note('remove all'),
      startNavigation: note('navigate'),
      stopNavigation: () => Promise.reject(new Error('not running')),
    };
    TestBed.configureTestingModule({ providers: [{ provide: LocationService, useValue: locations }] });
    scanner = TestBed.inject(GeoFenceScanner);
    TestBed.inject(HookService).register('GEO_FENCE_VISITED', ({ name }: CircularGeoFence) => visits.push(name!));
  });

  it.each([
    { radius: 20, accuracy: 15, metres: 20, isVisited: true },
    { radius: 20, accuracy: 15, metres: 30, isVisited: false },
    { radius: 20, accuracy: 70, metres: 0, isVisited: false },
    { radius: 60, accuracy: 11.2, metres: 0, isVisited: true },
    { radius: 60, accuracy: 10, metres: 49.9, isVisited: true },
    { radius: 60, accuracy: 10, metres: 50.1, isVisited: false },
    { radius: 60, accuracy: 0, metres: 0, isVisited: false },
    { radius: 60, accuracy: undefined, metres: 0, isVisited: false },
  ])(
    'of $radius m, $metres m away and known to $accuracy m: visited $isVisited',
    async ({ radius, accuracy, metres, isVisited }) => {
      await scanner.startListening([fence(radius)]);
      TestBed.inject(HookService).execute('NEW_POSITION', position(metres, accuracy));
      expect(visits).toEqual(isVisited ? ['Yard'] : []);
    },
  );

  it('is the only one that a position visits, and tells how far away it is', async () => {
    const fences = [fence(30, 'Yard'), fence(30, 'Gate')];
    await scanner.startListening(fences);
    TestBed.inject(HookService).execute('NEW_POSITION', position(0, 10));
    expect(visits).toEqual(['Yard']);
    TestBed.inject(HookService).execute('NEW_POSITION', position(1234, 10));
    expect(fences.map(({ withinRange, readableDistance }) => [withinRange, readableDistance])).toEqual([
      [false, '1.23 km'],
      [false, '1.23 km'],
    ]);
  });

  it('that cannot count yet does not hide the one inside it', async () => {
    await scanner.startListening([fence(60, 'Site'), fence(30, 'Gate')], ({ name }) => name === 'Gate');
    TestBed.inject(HookService).execute('NEW_POSITION', position(0, 10));
    TestBed.inject(HookService).execute('NEW_POSITION', position(40, 10));
    expect(visits).toEqual(['Gate', 'Site']);
  });

  it('asks for every step only while somebody looks at the app', async () => {
    const { view } = TestBed.inject(HardwareStatus);
    view.active = false; // in the pocket before the scan has begun
    await scanner.startListening([fence(20)]);
    expect(native).toEqual(['add']);
    TestBed.inject(HookService).execute('APP_RESUMED');
    expect(native).toEqual(['add', 'navigate']);
  });

  it('that the phone has reported too early is armed again, and all end with the tour', async () => {
    const yard = fence(20);
    await scanner.startListening([yard]);
    native = [];
    TestBed.inject(HookService).execute('GEO_FENCE_ENTERED', yard, position(30, 15));
    await vi.waitFor(() => expect(native).toEqual(['remove', 'add']));
    await scanner.stopListening();
    TestBed.inject(HookService).execute('NEW_POSITION', position(0, 10));
    expect([visits, native.at(-1), scanner.bScanActive]).toEqual([[], 'remove all', false]);
  });
});
