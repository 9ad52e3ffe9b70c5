import { scrollerOf } from 'core/utils/scrollerOf';

/** The button with a little air below it. */
const HEIGHT = 62;

/** Watches where the end of a list is, and finds the place for a button at the lower edge of what is seen of the list. */
export class FloatingPlace {
  private scroller?: HTMLElement;
  private isForgotten = false;
  private readonly observer: ResizeObserver;

  constructor(
    private readonly end: HTMLElement,
    private readonly moved: () => void,
  ) {
    // The list grows when its entries arrive.
    this.observer = new ResizeObserver(() => this.moved());
    void this.watch();
  }

  /** Pixels below the upper edge of the list's end; nothing when that end can be seen. */
  find(offset: number): number | undefined {
    if (!this.scroller || this.isForgotten) return undefined;
    const lowest = this.scroller.getBoundingClientRect().bottom - offset;
    const { top, bottom } = this.end.getBoundingClientRect();
    return bottom > lowest ? lowest - HEIGHT - top : undefined;
  }

  forget(): void {
    this.isForgotten = true;
    this.observer.disconnect();
    this.scroller?.removeEventListener('scroll', this.moved);
  }

  private async watch(): Promise<void> {
    const scroller = await scrollerOf(this.end);
    if (!scroller || this.isForgotten) return;
    this.scroller = scroller;
    scroller.addEventListener('scroll', this.moved, { passive: true });
    this.observer.observe(scroller);
    if (this.end.parentElement) this.observer.observe(this.end.parentElement);
  }
}
