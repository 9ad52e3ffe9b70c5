import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ScreenExit } from 'core/utils/navigation/ScreenExit';
import { ScreenOutlet } from 'core/utils/navigation/ScreenOutlet';
import { Screens } from 'core/utils/navigation/Screens';
import { State, type StateName } from 'core/utils/navigation/State';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { ToastService } from 'core/utils/toast/ToastService';

const asked = vi.fn<(this: object, siteId?: number) => boolean | Promise<boolean>>();

@Component({ template: '' })
class Form {
  mayLeave(siteId?: number): boolean | Promise<boolean> {
    return asked.call(this, siteId);
  }
}

@Component({ template: '' })
class List {}

@Component({ imports: [ScreenOutlet], template: '<ion-router-outlet appScreens />' })
class Layout {}

it('What leads away asks the screen that is shown, and never leads away from a tour', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  TestBed.configureTestingModule({ providers: testStorage({ user: () => ({ id: 7 }) }) });
  const toast = vi.spyOn(service(ToastService), 'showShortToast').mockImplementation(() => undefined);
  const [screens, exit] = [service(Screens), service(ScreenExit)];
  const [form, list] = [{ component: Form }, { component: List }];
  screens.register({ CASE: form, ABSENCES: list, ABSENCE_CREATE: form, ZONE_TOUR: list, ZONE_TOUR_FORM: form });
  document.body.append(TestBed.createComponent(Layout).nativeElement as Node);
  const show = async (name: StateName) => {
    const shown = new Promise<void>((resolve) => {
      screens.viewEvents.subscribe(
        (event) => event.name === 'afterEnter' && event.view.state.name === name && resolve(),
      );
    });
    await screens.go(name);
    await shown;
  };

  await show(State.ABSENCE_CREATE);
  for (const answer of [false, true]) {
    asked.mockReturnValueOnce(answer);
    expect(await exit.mayLeave({ siteId: 11 })).toBe(answer);
  }
  expect(asked.mock.calls).toEqual([[11], [11]]);
  // Meanwhile a scan leads to another form, and then to that of another case.
  for (const caseId of [1, 2]) {
    asked.mockClear();
    asked.mockImplementationOnce(() => screens.go(State.CASE, { caseId }).then(() => true)).mockReturnValueOnce(false);
    expect(await exit.mayLeave()).toBe(false);
    expect(new Set(asked.mock.contexts).size).toBe(2);
  }
  asked.mockClear();
  await show(State.ABSENCES);
  expect(await exit.mayLeave()).toBe(true);
  expect(toast).not.toHaveBeenCalled();

  await show(State.ZONE_TOUR_FORM);
  expect(await exit.mayLeave()).toBe(false);
  expect(toast).toHaveBeenCalledExactlyOnceWith('TOUR_IS_ACTIVE_CANT_LEAVE');
  expect(asked).not.toHaveBeenCalled();
  asked.mockReturnValueOnce(false);
  expect(await exit.mayLeave({ isOnTour: true })).toBe(false);
  await show(State.ZONE_TOUR);
  expect(await exit.mayLeave({ isOnTour: true })).toBe(true);
  vi.unstubAllGlobals();
});
