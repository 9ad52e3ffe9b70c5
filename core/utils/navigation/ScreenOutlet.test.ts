import { Component, ErrorHandler, OnDestroy, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ScreenOutlet } from 'core/utils/navigation/ScreenOutlet';
import { Direction, ScreenParams } from 'core/utils/navigation/ScreenState';
import { Screens } from 'core/utils/navigation/Screens';
import { ScreenView } from 'core/utils/navigation/ScreenView';

const told: string[] = [];
let built = 0;

@Component({ template: '<p>{{ text }}</p>' })
class Page implements OnDestroy {
  private readonly screens = inject(Screens);
  readonly number = ++built;
  readonly name = inject(ScreenView).state.name;
  text = '';

  constructor() {
    if (this.screens.params['broken']) throw new Error('This screen cannot be built');
  }

  beforeEnter(direction: Direction): void {
    this.text = `${this.name} ${this.number}`;
    told.push(`${this.text} enters ${direction}`);
  }

  afterLeave(): void {
    told.push(`${this.text} has left`);
  }

  ngOnDestroy(): void {
    told.push(`${this.text} ends`);
  }
}

@Component({ imports: [ScreenOutlet], template: '<ion-router-outlet appScreens />' })
class Layout {}

describe('The outlet of the screens', () => {
  let screens: Screens;
  const handleError = vi.fn();

  beforeEach(() => {
    built = told.length = 0;
    handleError.mockClear();
    vi.stubGlobal('matchMedia', () => ({ matches: true }));
    TestBed.configureTestingModule({ providers: [{ provide: ErrorHandler, useValue: { handleError } }] });
    screens = TestBed.inject(Screens);
    const page = { component: Page };
    screens.register({ LOGIN: page, START: page, SETTINGS: page, ABOUT: page, ZONES: page, ZONE: page });
    document.body.append(TestBed.createComponent(Layout).nativeElement as Node);
  });

  afterEach(() => vi.unstubAllGlobals());

  const show = async (name: string, direction: Direction = 'forward', params?: ScreenParams) => {
    const drawn = new Promise<void>((resolve) => {
      const shown = screens.viewEvents.subscribe(({ name: event, view }) => {
        if (event !== 'afterEnter' || view.state.name !== name) return;
        shown.unsubscribe();
        resolve();
      });
    });
    await screens.go(name, params, { direction, animated: false });
    await drawn;
    await new Promise((resolve) => setTimeout(resolve));
  };

  it('shows a screen as it was left on the way back, and builds it anew going forward', async () => {
    await show('SETTINGS');
    await show('ABOUT');
    expect(told).toEqual(['SETTINGS 1 enters forward', 'ABOUT 2 enters forward', 'SETTINGS 1 has left']);
    await show('SETTINGS', 'back');
    expect(told.slice(3)).toEqual(['SETTINGS 1 enters back', 'ABOUT 2 has left', 'ABOUT 2 ends']);
    await show('SETTINGS');
    expect(told.slice(6)).toEqual(['SETTINGS 3 enters forward', 'SETTINGS 1 has left', 'SETTINGS 1 ends']);
  });

  it('does not tell a screen that it is shown when the user is on the way to the next one', async () => {
    const shown: string[] = [];
    screens.viewEvents.subscribe(({ name, view }) => {
      if (name === 'afterEnter') shown.push(view.state.name);
      if (name === 'beforeEnter' && view.state.name === 'SETTINGS') void screens.go('ABOUT');
    });
    await screens.go('SETTINGS');
    await vi.waitFor(() => expect(shown).toEqual(['ABOUT']));
  });

  it('keeps only screens on the way back of the one shown, and none when asked to forget them', async () => {
    const alive = () => built - told.filter((line) => line.endsWith('ends')).length;
    await show('ZONES');
    await show('ZONE');
    expect(alive()).toBe(2);
    await show('SETTINGS');
    expect(alive()).toBe(1);
    await show('ABOUT');
    screens.dropKept.next();
    await show('SETTINGS', 'back');
    expect(told.at(-3)).toBe('SETTINGS 5 enters back');
    await show('LOGIN', 'back');
    expect(alive()).toBe(1);
  });

  it('stays where it is when the next screen cannot be built', async () => {
    await show('SETTINGS');
    const failed = new Promise((resolve) => screens.error.subscribe(resolve));
    await screens.go('ABOUT', { broken: true });
    await failed;
    expect(screens.current?.name).toBe('SETTINGS');
    expect(handleError).toHaveBeenCalledOnce();
    await show('START');
    expect(told.filter((line) => line.includes('enters'))).toEqual([
      'SETTINGS 1 enters forward',
      'START 3 enters forward',
    ]);
  });

  it('passes over a screen that the user has left before it was drawn', async () => {
    await screens.go('START');
    await screens.go('ZONES');
    await show('SETTINGS');
    expect(told.filter((line) => line.includes('enters'))).toEqual([
      'START 1 enters forward',
      'SETTINGS 2 enters forward',
    ]);
  });
});
