import { TestBed } from '@angular/core/testing';
import { DuplicateException } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';

describe('Waiting until somebody sees the app', () => {
  let watcher: ScreenWatcher;
  let told: string[];

  const bringToFront = (isInFront: boolean) => {
    TestBed.inject(HardwareStatus).view.active = isInFront;
    if (isInFront) TestBed.inject(HookService).execute('APP_RESUMED');
  };
  const wait = (name: string, id?: string) =>
    watcher.waitForActivation(id).then(
      () => told.push(name),
      (reason) => told.push(`${name} ${reason instanceof DuplicateException ? 'replaced' : 'failed'}`),
    );

  beforeEach(() => {
    watcher = TestBed.inject(ScreenWatcher);
    told = [];
  });

  it('ends for everyone when the app comes back, but of those with one id only for the last', async () => {
    bringToFront(false);
    const all = [wait('hint'), wait('old reload', 'RELOAD'), wait('notice'), wait('reload', 'RELOAD')];
    await all[1];
    expect(told).toEqual(['old reload replaced']);
    bringToFront(true);
    await Promise.all(all);
    expect(told.slice(1)).toEqual(['hint', 'notice', 'reload']);
  });

  it('is not needed in front, and then also replaces an older one', async () => {
    bringToFront(false);
    const old = wait('old', 'RELOAD');
    TestBed.inject(HardwareStatus).view.active = true;
    await Promise.all([wait('new', 'RELOAD'), old]);
    expect(told.sort()).toEqual(['new', 'old replaced']);
    bringToFront(true);
    await Promise.resolve();
    expect(told).toHaveLength(2);
  });
});
