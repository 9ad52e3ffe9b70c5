import { TestBed } from '@angular/core/testing';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Http } from 'core/utils/http/Http';
import type { RequestOptions } from 'core/utils/http/HTTPReqOptions';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

it.each([
  { what: 'A tag that is there again', Kind: Tag, isAutomated: undefined },
  { what: 'A beacon that is heard again, which is no sign of life of the guard,', Kind: Beacon, isAutomated: true },
])('$what is reported with its scan', async ({ Kind, isAutomated }) => {
  const sent: string[] = [];
  const send = (url: string, _data: object, options: RequestOptions) => {
    sent.push(url.replace(/.*\//, ''));
    expect(options.isAutomated).toBe(isAutomated);
    return Promise.resolve({});
  };
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => ({ id: 101 }) }),
      { provide: CURRENT_ZONE, useValue: { update: () => Promise.resolve() } },
      { provide: Http, useValue: { post: send, put: send } },
    ],
  });
  const checkpoint = new Kind({ id: 7, classifier: 'C4:01', markedForReplacement: { remarks: 'Silent' } });
  await service(CheckPointDAO).scan(checkpoint);
  expect([sent, checkpoint.markedForReplacement]).toEqual([['7', 'checkpointcases'], undefined]);
});
