import { Injectable, inject } from '@angular/core';
import { Time } from 'core/utils/time/Time';

const SMOOTH_MS = 300;

/** Scrolls what the user sees: the screen's content, or that of the dialog above it. */
@Injectable({ providedIn: 'root' })
export class Scroll {
  private readonly time = inject(Time);

  async up(fast?: boolean, delay?: number): Promise<void> {
    if (delay) await this.time.delay(delay);
    await visibleContent()?.scrollToTop(fast ? 0 : SMOOTH_MS);
  }

  async down(fast?: boolean, delay?: number): Promise<void> {
    if (delay) await this.time.delay(delay);
    await visibleContent()?.scrollToBottom(fast ? 0 : SMOOTH_MS);
  }

  /** Brings an element into the middle of the view. An entry of a long list is shown by the list itself. */
  async to(element: Element, fast?: boolean, delay?: number): Promise<void> {
    if (delay) await this.time.delay(delay);
    const isStill = fast || matchMedia('(prefers-reduced-motion: reduce)').matches;
    element.scrollIntoView({ block: 'center', behavior: isStill ? 'instant' : 'smooth' });
  }
}

/** Dialogs stand behind the screens in the page. */
function visibleContent(): HTMLIonContentElement | undefined {
  return [...document.querySelectorAll('ion-content')].filter((content) => content.offsetParent).at(-1);
}
