import { TestBed } from '@angular/core/testing';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { DebugStorageService } from 'core/module/debug/DebugStorageService';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { User } from 'core/module/user/User';
import { Config } from 'core/utils/config/Config';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';

it('Tags and cards are remembered for tests once each, and only when a developer wants it', () => {
  localStorage.clear();
  TestBed.configureTestingModule({ providers: testStorage() });
  const memory = service(DebugStorageService);
  const gate = new Beacon({ id: 7, name: 'Gate', classifier: 'AA', description: 'at the back' });
  const remembered = () => service(DebugStorage).getTags();

  memory.saveTag(gate);
  expect(remembered()).toBeUndefined();

  service(Config).stage.dev.enable.tagList = true;
  memory.saveTag(gate);
  memory.saveTag(new Beacon({ id: 8, name: 'Never read' }));
  memory.saveAccessCard(new User({ id: 101, username: 'guard', tagId: 'BB' }));
  memory.saveAccessCard(new User({ id: 102, username: 'without card' }));
  memory.saveAccessCard(new User({ id: 7, username: 'same number', tagId: 'CC' }));
  expect(remembered()).toEqual([
    { $s: gate.$s, id: 7, name: 'Gate', classifier: 'AA' },
    { $s: { h: expect.any(String) as string, n: 59 }, id: 101, name: 'guard', classifier: 'BB' },
  ]);
});
