import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TimeClockController } from 'core/module/timeclock/TimeClockController';
import { UserDAO } from 'core/module/user/UserDAO';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { HookService } from 'core/utils/HookService';
import { AnimationService, startScreenTransitions } from 'core/utils/loading/AnimationService';
import { ScreenOutlet } from 'core/utils/navigation/ScreenOutlet';
import { Screens } from 'core/utils/navigation/Screens';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';

registerIcons();

@Component({ imports: [ScreenOutlet], template: '<ion-router-outlet appScreens />' })
class Layout {}

it('A card that is held to the time clock while it slides in keeps its wait popup', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const login = vi.fn(() => new Promise(() => undefined));
  TestBed.configureTestingModule({
    providers: [...testStorage(), { provide: UserDAO, useValue: { login, getCurrent: () => undefined } }],
  });
  startScreenTransitions();
  const screens = service(Screens);
  screens.register({ TIME_CLOCK: { component: TimeClockController } });
  document.body.append(TestBed.createComponent(Layout).nativeElement as Node);
  const holdCard = () => service(HookService).execute('NFC_SCAN', '04A2B3C4');
  const shown = new Promise<void>((resolve) => {
    screens.viewEvents.subscribe(({ name, view }) => {
      if (name === 'beforeEnter') view.events.subscribe((event) => event.name === 'beforeEnter' && holdCard());
      if (name === 'afterEnter') resolve();
    });
  });
  await screens.go('TIME_CLOCK');
  await shown;
  expect(login).toHaveBeenCalledOnce();
  expect(service(AnimationService).loadingCtrl).toBeTruthy();
  vi.unstubAllGlobals();
});
