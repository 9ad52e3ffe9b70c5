import {
  Component,
  ComponentRef,
  DestroyRef,
  ElementRef,
  ErrorHandler,
  Injector,
  ViewChild,
  ViewContainerRef,
  inject,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defineCustomElement } from '@ionic/core/components/ion-router-outlet.js';
import { AppConfig } from 'core/utils/config/AppConfig';
import type { StageValues } from 'core/utils/config/StageConfig';
import { Direction, LeavableScreen, ScreenChange, ScreenParams, ScreenState } from 'core/utils/navigation/ScreenState';
import { Screens } from 'core/utils/navigation/Screens';
import { ScreenEventName, ScreenView } from 'core/utils/navigation/ScreenView';

interface Page {
  state: ScreenState;
  ref: ComponentRef<unknown>;
  element: HTMLElement;
}

type ScreenHooks = LeavableScreen & Partial<Record<ScreenEventName, (direction: Direction) => void>>;

/** What the page transition reports, and the events of the screen that follow from it. */
const EVENTS: Record<string, ScreenEventName[]> = {
  ionViewWillEnter: ['beforeEnter'],
  ionViewDidEnter: ['enter', 'afterEnter'],
  ionViewWillLeave: ['beforeLeave'],
  ionViewDidLeave: ['leave', 'afterLeave'],
};

/**
 * Draws the current screen. A forward change builds it anew; on the way back a screen is found as it was left.
 * Only screens on the way back of the one shown stay alive.
 */
@Component({ selector: 'ion-router-outlet[appScreens]', template: '<ng-container #pages />' })
export class ScreenOutlet {
  @ViewChild('pages', { read: ViewContainerRef, static: true }) private readonly container!: ViewContainerRef;
  private readonly outlet = inject<ElementRef<HTMLIonRouterOutletElement>>(ElementRef).nativeElement;
  private readonly screens = inject(Screens);
  private readonly injector = inject(Injector);
  private readonly errorHandler = inject(ErrorHandler);
  /** All pages that are alive; the one shown is the last. */
  private pages: Page[] = [];
  /** How far down the user was on screens that are built anew on the way back. */
  private readonly offsets = new Map<ScreenState, number>();
  private direction: Direction = 'forward';
  /** Those of the latest visit: two sites have one and the same state. */
  private params?: ScreenParams;
  private queue = Promise.resolve();

  constructor() {
    defineCustomElement();
    const destroyed = inject(DestroyRef);
    this.screens.success.pipe(takeUntilDestroyed(destroyed)).subscribe((change) => {
      this.queue = this.queue.then(() => this.show(change)).catch((cause) => this.undo(change, cause));
    });
    this.screens.dropKept.pipe(takeUntilDestroyed(destroyed)).subscribe(() => {
      this.queue = this.queue.then(() => this.keepOnly(this.pages.slice(-1)));
      this.offsets.clear();
    });
  }

  private async show(change: ScreenChange): Promise<void> {
    // The user is on the way to another screen already: this one would only flash up with the other's parameters.
    if (this.screens.params !== change.params) return;

    const { to, direction } = change;
    const leaving = this.pages.at(-1);
    const kept = direction === 'back' ? this.pages.find((page) => page !== leaving && page.state === to) : undefined;
    const entering = kept ?? this.create(to);
    this.direction = direction;
    this.params = change.params;
    this.draw(entering);
    if (leaving && direction === 'forward')
      this.offsets.set(leaving.state, (await scrollerIn(leaving))?.scrollTop ?? 0);
    if (direction === 'back' && !kept) (await scrollerIn(entering))?.scrollTo(0, this.offsets.get(to) ?? 0);
    this.screens.drawn.next();
    const animated = leaving && change.animated && movementWanted();
    await this.outlet.commit(entering.element, leaving?.element, animated ? { direction } : { duration: 0 });

    const wayBack = this.screens.wayBack(to);
    const below = this.pages.filter(
      (page) => page !== entering && page.state.cache !== false && wayBack.includes(page.state),
    );
    for (const page of below) this.hide(page);
    this.keepOnly([...below, entering]);
  }

  private keepOnly(pages: Page[]): void {
    for (const page of this.pages) if (!pages.includes(page)) page.ref.destroy();
    this.pages = pages;
  }

  /** The content is there before the animation starts. A screen that cannot be drawn stays away from the others. */
  private draw(page: Page): void {
    const { ref } = page;
    ref.changeDetectorRef.reattach();
    try {
      ref.changeDetectorRef.detectChanges();
    } catch (error) {
      if (this.pages.includes(page)) this.hide(page);
      else ref.destroy();
      throw error;
    }
  }

  private hide({ ref, element }: Page): void {
    element.classList.add('ion-page-hidden'); // The outlet leaves the old page visible.
    element.setAttribute('aria-hidden', 'true');
    ref.changeDetectorRef.detach();
  }

  private create(state: ScreenState): Page {
    const view = new ScreenView(state);
    const injector = Injector.create({ parent: this.injector, providers: [{ provide: ScreenView, useValue: view }] });
    const ref = this.container.createComponent(state.component!, { injector });
    const element = ref.location.nativeElement as HTMLElement;
    element.classList.add('ion-page', 'ion-page-invisible');
    for (const [reported, names] of Object.entries(EVENTS)) {
      element.addEventListener(reported, (event) => {
        if (event.target !== element) return;
        // The user is on his way elsewhere: what this screen would ask now would stand over the next one.
        if (reported === 'ionViewDidEnter' && this.screens.params !== this.params) return;
        for (const name of names) this.tell(view, ref.instance as ScreenHooks, name);
      });
    }
    return { state, ref, element };
  }

  private tell(view: ScreenView, screen: ScreenHooks, name: ScreenEventName): void {
    const event = { name, direction: this.direction, view };
    if (name === 'beforeEnter') this.screens.shown = screen;
    if (name === 'afterEnter') this.screens.entered = this.params;
    this.screens.viewEvents.next(event);
    screen[name]?.(this.direction);
    view.events.next(event);
  }

  private undo(change: ScreenChange, cause: unknown): void {
    this.screens.undo(change, cause);
    this.errorHandler.handleError(cause);
  }
}

function scrollerIn({ element }: Page): Promise<HTMLElement> | undefined {
  return element.querySelector('ion-content')?.getScrollElement?.();
}

/** A build can switch the movement off; what a developer stores on the phone does not count here. */
function movementWanted(): boolean {
  const { dev }: StageValues = AppConfig;
  return !dev?.disable?.transitions && !matchMedia('(prefers-reduced-motion: reduce)').matches;
}
