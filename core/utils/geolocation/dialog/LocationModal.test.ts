import { TestBed } from '@angular/core/testing';
import { HeaderService } from 'core/module/header/HeaderService';
import { LocationModal } from 'core/utils/geolocation/dialog/LocationModal';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { ModalOptions } from 'core/utils/modal/ModalOptions';
import { ModalService } from 'core/utils/modal/ModalService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';

const PERMISSION = [
  [false, 'LOCATION_DISABLED', 'assertive'],
  [true, 'LOCATION_ENABLED', 'balanced'],
] as const;

it('the bar tells a tracked guard so, and lists where he has been, of this login only', () => {
  let intervalInMs: number | undefined = 30_000;
  const create = vi.fn((_options: ModalOptions<Position[]>) => Promise.resolve());
  TestBed.configureTestingModule({
    providers: [
      { provide: DEVICE_SETTINGS, useValue: { getSettings: () => ({ gps: { intervalInMs } }) } },
      { provide: ModalService, useValue: { create } },
    ],
  });
  const [header, hooks] = [TestBed.inject(HeaderService), TestBed.inject(HookService)];
  const listed = () => {
    void header.entries[0].open!();
    return create.mock.lastCall![0].scopeParams!.map(({ latitude }) => latitude);
  };
  const move = (latitude: number) => hooks.execute('NEW_POSITION', new Position({ latitude, longitude: 9.5 }));
  TestBed.inject(LocationModal).init();
  hooks.execute('LOGIN_COMPLETE');
  expect(header.entries).toMatchObject([{ label: 'GPS', priority: 30, notification: { color: 'assertive' } }]);
  const { location } = TestBed.inject(HardwareStatus);
  TestBed.inject(LocationService).isActive = location.ready = true;
  hooks.execute('LOCATION_TRACKING_STARTED');
  hooks.execute('APP_RESUMED');
  expect(header.entries).toMatchObject([{ priority: 20, notification: { color: 'balanced' } }]);
  for (const [ready, hook, color] of PERMISSION) {
    location.ready = ready; // withdrawn and given back: the service goes on
    hooks.execute(hook);
    expect(header.entries).toMatchObject([{ notification: { color } }]);
  }

  for (const step of [0, 0.04, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10]) move(51 + step / 1000); // the second one is 4 m away
  expect(listed()).toEqual([10, 9, 8, 7, 6, 5, 4, 3, 2, 1].map((step) => 51 + step / 1000));

  hooks.execute('RESET_APP');
  expect(header.entries).toEqual([]);
  hooks.execute('LOGIN_COMPLETE');
  expect(listed()).toEqual([]);
  hooks.execute('RESET_APP');
  intervalInMs = undefined;
  hooks.execute('LOGIN_COMPLETE');
  expect(header.entries).toEqual([]);
});
