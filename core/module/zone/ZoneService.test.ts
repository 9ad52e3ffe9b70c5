import { TestBed } from '@angular/core/testing';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ZoneTimeTrackService } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackService';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneService } from 'core/module/zone/ZoneService';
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
