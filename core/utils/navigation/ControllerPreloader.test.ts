import { TestBed } from '@angular/core/testing';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';
import { ScreenParams } from 'core/utils/navigation/ScreenState';
import { StateService } from 'core/utils/navigation/StateService';

class Preloader extends ControllerPreloader {
  protected override forward(_canceller: Promise<void>, params: ScreenParams): Promise<unknown> {
    params['loaded'] = true;
    return Promise.resolve('afresh');
  }
}

it('loads afresh going forward, finds everything there going back, and reads ids as numbers', async () => {
  const states: Partial<StateService> = {};
  const load = (request: (canceller: Promise<void>) => Promise<unknown>) => request(Promise.resolve());
  TestBed.configureTestingModule({
    providers: [
      { provide: StateService, useValue: states },
      { provide: AsyncActionLocker, useValue: { load } },
    ],
  });
  const preloader = new Preloader();
  const params = { zoneId: '15', part: '007', share: 12.7, name: 'x1', empty: '', list: [3] };

  expect(await preloader.fetch(params)).toBeUndefined();
  expect(params).toEqual({ zoneId: 15, part: 7, share: 12, name: 'x1', empty: '', list: [3] });
  expect(await preloader.fetch(params, { direction: 'forward' })).toBe('afresh');
  states.direction = 'forward';
  expect(await preloader.fetch(params)).toBe('afresh');
  expect(params).toHaveProperty('loaded', true);
});
