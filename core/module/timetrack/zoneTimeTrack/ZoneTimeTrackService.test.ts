/*
 * Runs the real service and DAO of the site time against a faked broker and a current site that
 * lies in a variable. Faked requests and short toasts are noted in one list, so an expectation
 * covers both and their order. Two flags answer for the tickets: whether the queue has stored the
 * request, and whether it still waits. The fakes read the variables when they are called, so a
 * test can change them midway; beforeEach sets them anew.
 */
import { TestBed } from '@angular/core/testing';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ZoneTimeTrackBroker } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackBroker';
import { ZoneTimeTrackDAO } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackDAO';
import { ZoneTimeTrackService } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackService';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { Config } from 'core/utils/config/Config';
import { NotRunning } from 'core/utils/errors/$error';
import { TagReadings } from 'core/utils/nfc/TagReadings';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

describe('The time on a site', () => {
  let zone: Zone | undefined;
  let happened: string[];
  let isWaiting: boolean;
  let isStored: boolean;

  beforeEach(() => {
    [zone, happened, isWaiting, isStored] = [new Zone({ id: 11 }), [], true, true];
    const queue = (what: string) => (id: number) => {
      happened.push(`${what} ${id}`);
      return Promise.resolve({ isStored: () => isStored, isWaiting: () => Promise.resolve(isWaiting) });
    };
    const broker = Object.fromEntries(['start', 'stop', 'pause', 'resume'].map((what) => [what, queue(what)]));
    TestBed.configureTestingModule({
      providers: [
        ...testStorage(),
        { provide: CURRENT_ZONE, useValue: { getCurrent: () => zone, update: () => Promise.resolve() } },
        { provide: ZoneTimeTrackBroker, useValue: broker },
      ],
    });
    service(Config).stage.session.persist = false;
    vi.spyOn(service(ToastService), 'showShortToast').mockImplementation((key) => void happened.push(key));
  });

  it('is started and stopped by the checkpoints that are set up for it', async () => {
    const scan = async (start: boolean, stop: boolean, classifier?: string) => {
      happened = [];
      service(ZoneTimeTrackService).manageByCheckPoint(new Tag({ classifier, zoneTimeTrack: { start, stop } }));
      // manageByCheckPoint returns nothing to wait for. The timer fires after the promise
      // callbacks that are already due, so the toast is in the list by then.
      await new Promise((resolve) => setTimeout(resolve));
      return happened;
    };
    // No time runs yet, so only the start flag counts, and it is false.
    expect(await scan(false, true)).toEqual([]);
    expect(await scan(true, true)).toEqual(['start 11', 'ZONE_TIME_TRACKING_ACTIVATED']);
    // Now the time runs and the stop flag counts. The time goes on, which is why the next scan
    // stops it.
    expect(await scan(true, false)).toEqual([]);
    expect(await scan(true, true)).toEqual(['stop 11', 'ZONE_TIME_TRACKING_DEACTIVATED']);
    expect(zone!.timeTrack).toBeNull();
    isStored = false; // The phone is full, as the queue tells.
    // The start still changes the site, only the toast stays away. So the scan after it finds a
    // running time and sends a stop.
    expect(await scan(true, true)).toEqual(['start 11']);
    service(TagReadings).note('04A1');
    expect(await scan(true, true, '04A1')).toEqual(['stop 11']);
    service(TagReadings).note('04A1'); // the phone lies on it
    expect(await scan(true, true, '04A1')).toEqual([]);
    zone = undefined;
    // The service throws before it returns; the async helper makes a rejection of it.
    await expect(scan(true, true)).rejects.toThrow('zone not set');
  });

  it('that ends in a break ends the break as well, with a single request', async () => {
    const times = service(ZoneTimeTrackDAO);
    // The DAO looks for the running time before it makes a promise, so this is a plain throw and
    // not a rejection.
    expect(() => times.stop()).toThrow(NotRunning);
    await times.start();
    // Taken before the stop, which sets the site's timeTrack to null; the breaks can then be read
    // only through this reference.
    const track = zone!.timeTrack!;
    await times.pause();
    happened = [];
    await times.stop();
    expect(happened).toEqual(['stop 11']);
    expect(track.breaks).toMatchObject([{ end: expect.any(String) as string }]);
  });

  it('stays as it was clocked when the site is loaded before the server has heard of it', async () => {
    const timetrack = { id: 3, since: '2026-03-02T08:00:00' };
    const [times, zones] = [service(ZoneTimeTrackDAO), service(ZoneDAO)];
    Object.assign(service(ZoneTimeTrackBroker), { get: () => Promise.resolve(timetrack) });
    const load = async () => [await times.get({ id: 11 }), zones.mapZone({ id: 11, timetrack }).timeTrack];
    await times.start();
    const track = zone!.timeTrack!;
    // The broker answers with record 3, yet both ways of loading must give the very track that was
    // clocked here.
    expect(await load()).toEqual([track, track]);
    await times.stop();
    expect(await load()).toEqual([null, null]);
    // Another site is another matter, so the stop that waits for site 11 does not hide this
    // record.
    expect(await times.get({ id: 12 })).toMatchObject({ id: 3 });
    isWaiting = false;
    await vi.waitFor(async () => expect(await load()).toMatchObject([{ id: 3 }, { id: 3 }]));
  });
});
