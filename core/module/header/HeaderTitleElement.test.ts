/*
 * Checks when HeaderTitleElement writes to the shared HeaderTitle and when it keeps off. The
 * injected ScreenView is the same object that the events carry, because the component compares the
 * two by identity. The steps build on each other: each starts from the title that the last one
 * left.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { HeaderTitle } from 'core/module/header/HeaderTitle';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Screens } from 'core/utils/navigation/Screens';
import { ScreenView } from 'core/utils/navigation/ScreenView';

describe('The title of a screen', () => {
  const view = { state: { name: 'CASE' } };
  const viewEvents = new Subject();

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        { provide: Screens, useValue: { viewEvents } },
        { provide: ScreenView, useValue: view },
      ],
    });
  });

  it('leaves alone the part that the screen has set itself, and everything once another screen is shown', async () => {
    const title = TestBed.createComponent(HeaderTitleElement);
    // The component writes in a microtask after the change, so the title has to settle before it
    // is checked.
    const change = async (input: 'main' | 'secondary', value: string) => {
      title.componentRef.setInput(input, value);
      title.detectChanges();
      await title.whenStable();
    };
    HeaderTitle.secondary = 'ATTACHMENTS';
    viewEvents.next({ name: 'beforeEnter', view });
    expect(HeaderTitle.secondary).toBeUndefined();

    HeaderTitle.secondary = 'COMMENTS';
    await change('main', 'Case');
    expect(HeaderTitle).toEqual({ main: 'Case', secondary: 'COMMENTS' });

    HeaderTitle.main = 'Case 5';
    await change('secondary', 'JOBS');
    expect(HeaderTitle).toEqual({ main: 'Case 5', secondary: 'JOBS' });

    // This view is another object, so the component counts as hidden and ignores the input that
    // follows.
    viewEvents.next({ name: 'beforeEnter', view: {} });
    await change('main', 'Too late');
    expect(HeaderTitle.main).toBe('Case 5');
  });
});
