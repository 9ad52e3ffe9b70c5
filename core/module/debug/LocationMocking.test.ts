import { TestBed } from '@angular/core/testing';
import { LocationMocking } from 'core/module/debug/LocationMocking';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { PositionDAO } from 'core/module/position/PositionDAO';
import { Config } from 'core/utils/config/Config';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('A walk at the desk', () => {
  const pushPosition = vi.fn(() => Promise.resolve());
  let intervalInMs: number | undefined;
  let walked: Position[];

  beforeEach(() => {
    vi.clearAllMocks();
    vi.useFakeTimers();
    [walked, intervalInMs] = [[], undefined];
  });
  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  function start(): void {
    TestBed.configureTestingModule({
      providers: [
        { provide: DeviceDAO, useValue: { getSettings: () => ({ gps: { intervalInMs } }) } },
        { provide: PositionDAO, useValue: { pushPosition } },
      ],
    });
    service(HookService).register('NEW_POSITION', (position: Position) => walked.push(position));
    service(Config).stage.dev.location.mock.path = true;
    service(LocationMocking).init();
  }

  it('leads on every two seconds, begins anew after 40, and is sent when the phone is tracked', async () => {
    start();
    await vi.advanceTimersByTimeAsync(39_100);
    expect(walked).toHaveLength(20);
    expect(pushPosition).not.toHaveBeenCalled();
    intervalInMs = 30_000;
    await vi.advanceTimersByTimeAsync(2000);
    const [{ latitude, longitude, accuracy }] = walked;
    expect(walked[20]).toMatchObject({
      latitude,
      longitude,
      accuracy: 50,
      recordedTimestamp: expect.any(Number) as number,
    });
    expect([accuracy, walked[19].accuracy]).toEqual([50, 10]);
    expect(pushPosition).toHaveBeenCalledExactlyOnceWith(walked[20]);
  });

  it('is none on a phone, which knows where it is', async () => {
    pickUpPhone('android');
    start();
    await vi.advanceTimersByTimeAsync(5000);
    expect(walked).toEqual([]);
    expect(service(Config).stage.dev.location.mock.path).toBe(false);
  });
});
