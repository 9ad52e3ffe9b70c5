/*
 * Plays a card scan through the real hooks, screens and animation service, with login and session
 * owner faked. The order matters: the scan comes between beforeEnter and enter, then the slide
 * ends, and only then may the login start. A second scan comes when another screen is already
 * current.
 */
import { TestBed } from '@angular/core/testing';
import { LoginService } from 'core/module/login/LoginService';
import { SessionOwner } from 'core/module/login/SessionOwner';
import { LoginController } from 'core/module/login/view/LoginController';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { HookService } from 'core/utils/HookService';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Screens } from 'core/utils/navigation/Screens';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';

registerIcons();

it('A card that is held to the phone while the login screen slides in logs in behind a wait popup that stays', () => {
  const login = vi.fn(() => {
    // Stands in for the wait popup that a login opens, so that the test can see whether it
    // survives.
    service(AnimationService).startTransition();
    return Promise.resolve();
  });
  const tellWhose = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      ...testStorage(),
      { provide: LoginService, useValue: { login } },
      { provide: SessionOwner, useValue: { tell: tellWhose } },
    ],
  });
  const [hooks, screens] = [service(HookService), service(Screens)];
  // Lets the animation service react to the end of the slide, as in the running app.
  service(AnimationService).followScreens(screens);
  const screen = TestBed.createComponent(LoginController).componentInstance;
  screens.register({ LOGIN: { component: LoginController } });
  screens.current = screens.find('LOGIN');

  screen.beforeEnter();
  // The screen is still sliding in, so the card is remembered and no login starts yet.
  hooks.execute('NFC_SCAN', '04A2B3C4');
  // As the outlet does at the end of the slide.
  screens.viewEvents.next({ name: 'enter', direction: 'back', view: { state: screens.current! } as never });
  // Called after the event: a login begun before it would lose its wait popup.
  (screen as { enter?: () => void }).enter?.();
  expect(login).toHaveBeenCalledExactlyOnceWith({ tagId: '04A2B3C4' }, expect.anything());
  expect(service(AnimationService).loadingCtrl).not.toBeNull();

  // The screen of a restored session is on its way.
  screens.current = screens.find('START');
  // The login screen still listens, but is no longer current, so the card leads to the notice
  // about the owner instead of a second login.
  hooks.execute('NFC_SCAN', '04A2B3C5');
  expect(login).toHaveBeenCalledOnce();
  expect(tellWhose).toHaveBeenCalledOnce();
});
