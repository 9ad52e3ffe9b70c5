import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SafeExit } from 'core/utils/navigation/SafeExit';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { service } from 'core/utils/service';
import { StateParamsSessionStorage } from 'core/utils/storage/session/StateParamsSessionStorage';

@Component({ template: '' })
class AnyScreen {}

it('Who has logged in while the form of the last user was still being stored is not logged out by that', async () => {
  const nothing = () => undefined;
  const saved = { loadState: nothing, resumeState: nothing, saveState: nothing, unset: nothing };
  TestBed.configureTestingModule({ providers: [{ provide: StateParamsSessionStorage, useValue: saved }] });
  const parts = { component: AnyScreen, preloader: undefined, preload: undefined };
  service(Screens).register({ LOGIN: parts, START: parts, ABSENCES: parts, ABSENCE_CREATE: parts });
  const states = service(StateService);
  const go = (name: string) => states.go(name, null, { fast: true });

  for (const { meanwhile, screen } of [
    { meanwhile: [], screen: State.ABSENCES },
    { meanwhile: [State.LOGIN, State.START], screen: State.START },
  ]) {
    await go(State.ABSENCE_CREATE);
    let store!: () => void;
    const stored = new Promise<undefined>((resolve) => (store = () => resolve(undefined)));
    const exit = TestBed.runInInjectionContext(() => new SafeExit());
    const left = exit.leaveAfter(() => stored);
    for (const name of meanwhile) await go(name);
    store();
    await left;
    expect(states.getState()).toBe(screen);
  }
});
