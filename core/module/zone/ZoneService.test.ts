import { TestBed } from '@angular/core/testing';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ZoneTimeTrackService } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackService';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneService } from 'core/module/zone/ZoneService';
import { Screens } from 'core/utils/navigation/Screens';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';

it('A checkpoint that was set up since the site was opened clocks the time there all the same', async () => {
  const manageByCheckPoint = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => ({ id: 101 }) }),
      { provide: ZoneDAO, useValue: { getCurrent: () => new Zone({ id: 11 }) } },
      { provide: ZoneTimeTrackService, useValue: { manageByCheckPoint } },
    ],
  });
  const tag = new Tag({ id: 7, parent: { id: 11 }, zoneTimeTrack: { start: true } });
  await service(ZoneService).jumpByCheckPoint(tag);
  expect(manageByCheckPoint).toHaveBeenCalledExactlyOnceWith(tag);
});

it('A second tap on the menu of a site opens nothing more, while a jump to a task always arrives', () => {
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => ({ id: 101 }) }),
      { provide: ZoneDAO, useValue: { getCurrent: () => new Zone({ id: 11 }) } },
    ],
  });
  const open = vi.spyOn(service(Screens), 'go').mockResolvedValue();
  const sites = service(ZoneService);
  sites.openJobs();
  sites.openJobs();
  sites.openTours();
  expect(open).toHaveBeenCalledOnce();
  sites.openJobs({ id: 1 });
  sites.openTours({ id: 2 });
  expect(open.mock.calls.map(([screen]) => screen)).toEqual(['ZONE_JOBS', 'ZONE_JOBS', 'ZONE_TOURS']);
});
