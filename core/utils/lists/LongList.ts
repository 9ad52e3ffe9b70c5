import { Directive, DoCheck, Input, NgZone, OnDestroy, TemplateRef, ViewContainerRef, inject } from '@angular/core';
import { keepEnd, keepPlace } from 'core/utils/lists/keepPlace';
import { ListContext, ListPlace, placesBetween } from 'core/utils/lists/ListPlace';
import { scrollerOf } from 'core/utils/scrollerOf';

/** A screen full, however many lists stand on it. The others are drawn on the next frames: nothing freezes then. */
const AT_ONCE = 8;
const FRAME_MS = 10;
/** So many entries have a place from the beginning: with a thousand a slow phone is slower in all it does. */
const FIRST_PLACES = 100;
/** For what the user looks at already: empty places are worse than a slower frame. */
const SEEN_MS = 40;
/** Drawn before it is scrolled to. */
const AHEAD_PX = 600;
/** Entries that the user has passed and may come back to. */
const MOST_VIEWS = 120;

/**
 * For every list that can grow long: draws only what is near the view, whatever the height of its entries.
 * Each entry gets an item of the list around it.
 *
 *     <ul class="list"><tap-row *longList="let key of keys; show: marked" [title]="key.name" (tap)="open(key)" /></ul>
 */
@Directive({ selector: '[longList]' })
export class LongList<T extends object> implements DoCheck, OnDestroy {
  @Input({ required: true }) longListOf?: readonly T[] | null;
  /** The list scrolls to this entry. */
  @Input() set longListShow(entry: T | null | undefined) {
    this.wanted = entry;
  }
  private readonly container = inject(ViewContainerRef);
  private readonly template = inject<TemplateRef<ListContext<T>>>(TemplateRef);
  private readonly zone = inject(NgZone);
  private readonly onScroll = () => this.plan();
  private readonly resize = new ResizeObserver(this.onScroll);
  /** Of the first entries. The others get theirs when the view comes near; until then the list keeps room for them. */
  private places: ListPlace<T>[] = [];
  private entryCount = 0;
  /** As of the last frame: to ask the scroller in between would lay the page out once more. */
  private hasScrolled = false;
  /** All places with a view, the ones drawn last at the end. */
  private readonly viewed = new Set<ListPlace<T>>();
  private wanted?: T | null;
  private scroller?: HTMLElement;
  private isWatching = false;
  private isGone = false;
  private frame?: number;

  static ngTemplateContextGuard<T extends object>(_list: LongList<T>, _context: unknown): _context is ListContext<T> {
    return true;
  }

  /** Whoever owns the list changes it in place. */
  ngDoCheck(): void {
    const entries = this.longListOf ?? [];
    if (entries.length !== this.entryCount || this.places.some(({ entry }, i) => entry !== entries[i])) {
      const count = this.lastSeen(entries) + FIRST_PLACES;
      this.change(() => this.arrange(entries, count));
      for (const place of this.near(0).slice(0, leftAtOnce)) this.drawAtOnce(place);
    }
    this.plan(); // What stands above the list may have changed its height.
  }

  ngOnDestroy(): void {
    this.isGone = true;
    if (this.frame) cancelAnimationFrame(this.frame);
    this.scroller?.removeEventListener('scroll', this.onScroll);
    this.resize.disconnect();
    for (const { view } of this.viewed) view?.destroy();
  }

  /** Who has scrolled keeps what he looks at, wherever it stands now. */
  private lastSeen(entries: readonly T[]): number {
    const seen = new Set(this.hasScrolled ? this.near(0).map(({ entry }) => idOf(entry)) : []);
    return entries.reduce((last, entry, i) => (seen.has(idOf(entry)) ? i : last), 0);
  }

  private get anchor(): Node {
    return this.container.element.nativeElement as Node;
  }

  private get list(): HTMLElement {
    return this.anchor.parentElement!;
  }

  private plan(): void {
    this.frame ??= this.zone.runOutsideAngular(() =>
      requestAnimationFrame((frame) => {
        this.frame = undefined;
        if (frame !== latestFrame) [latestFrame, frameBegan] = [frame, performance.now()];
        if (this.isWatching) this.look();
        else void this.watch();
      }),
    );
  }

  private async watch(): Promise<void> {
    this.isWatching = true;
    const scroller = await scrollerOf(this.list);
    if (!scroller || this.isGone) return;
    this.scroller = scroller;
    scroller.style.setProperty('overflow-anchor', 'none'); // Not every web view has it: the list does it itself.
    scroller.addEventListener('scroll', this.onScroll, { passive: true });
    this.resize.observe(scroller);
    this.look();
  }

  /** Draws what has come near the view, and takes away what is far. */
  private look(): void {
    if (!this.scroller?.clientHeight) return; // Another screen is shown.
    this.hasScrolled = this.scroller.scrollTop > 0;
    if (this.wanted) this.scrollToWanted();
    const seen = this.near(0).filter(({ isDrawn }) => !isDrawn);
    const ahead = this.near(AHEAD_PX).filter((place) => !place.isDrawn && !seen.includes(place));
    const near = new Set(this.near(2 * AHEAD_PX));
    const far = [...this.viewed].filter((place) => place.isDrawn && !near.has(place) && !hasFocus(place));
    if (!seen.length && !ahead.length && !far.length) return this.addPlaces();

    this.zone.run(() => {
      const all = () => {
        this.clear(far); // First, while the heights are known: to ask for them later would lay the page out once more.
        const isDone = this.drawAll(seen, SEEN_MS) && this.drawAll(ahead, FRAME_MS);
        this.expectHeight();
        if (!isDone) this.plan();
      };
      if (!keepEnd(this.scroller!, all)) this.change(all);
    });
  }

  /** In a frame of its own: to draw entries and to add places would be too much for one. */
  private addPlaces(): void {
    const { places, scroller } = this;
    const isEndNear = (places.at(-1)?.bottom ?? 0) < scroller!.getBoundingClientRect().bottom + 2 * AHEAD_PX;
    if (places.length === this.entryCount || !isEndNear) return;
    const add = () => this.arrange(this.longListOf!, 2 * places.length); // A fling to the end needs many of them.
    if (!keepEnd(scroller!, add)) add();
    this.plan();
  }

  private scrollToWanted(): void {
    const entries = this.longListOf ?? [];
    const index = entries.indexOf(this.wanted!);
    if (index < 0) return;
    if (index >= this.places.length) this.arrange(entries, index + FIRST_PLACES); // also what stands around it
    const { item } = this.places[index];
    this.wanted = undefined;
    item.scrollIntoView({ block: 'center' });
    this.zone.run(() => this.drawAll(this.near(0), Infinity));
    item.scrollIntoView({ block: 'center' }); // Its neighbours have their height by now.
  }

  private change(change: () => void): void {
    if (this.scroller?.clientHeight) keepPlace(this.scroller, this.list, this.places, change);
    else change();
  }

  /** All places that are seen, or will be after so many pixels. */
  private near(pixels: number): ListPlace<T>[] {
    if (!this.scroller?.clientHeight) return this.places;
    const { top, bottom } = this.scroller.getBoundingClientRect();
    return placesBetween(this.places, top - pixels, bottom + pixels);
  }

  /** Gives a place to so many entries. */
  private arrange(entries: readonly T[], count: number): void {
    const left = new Set([...this.viewed, ...this.places]);
    const byEntry = new Map([...left].map((place) => [place.entry, place]));
    const byId = new Map([...left].map((place) => [idOf(place.entry), place]));
    const places = entries.slice(0, count).map((entry) => {
      const known = byEntry.get(entry) ?? byId.get(idOf(entry));
      if (!known || !left.delete(known)) return new ListPlace(entry);
      known.entry = entry;
      if (known.view) known.view.context.$implicit = entry;
      return known;
    });
    this.clear([...left].filter(({ isDrawn }) => isDrawn));
    for (const { item } of left) item.remove();

    const { list, anchor } = this;
    let next: Node = this.places.find((place) => !left.has(place))?.item ?? anchor;
    for (const { item } of places) {
      if (item === next) next = item.nextSibling!;
      else list.insertBefore(item, next);
    }
    this.places = places;
    this.entryCount = entries.length;
    const others = entries.length - places.length;
    const room = `calc(${others} * (var(--entry-height, 60px) + var(--entry-gap, 0px)))`;
    list.style.paddingBottom = others ? room : '';
  }

  private drawAll(places: ListPlace<T>[], ms: number): boolean {
    // The time of a frame is there for all lists of the screen together.
    const end = frameBegan + ms;
    return places.every((place) => {
      if (performance.now() > end) return false;
      this.draw(place);
      place.view?.detectChanges();
      return true;
    });
  }

  private drawAtOnce(place: ListPlace<T>): void {
    if (place.isDrawn) return;
    if (leftAtOnce-- === AT_ONCE) queueMicrotask(() => (leftAtOnce = AT_ONCE));
    this.draw(place);
  }

  private draw(place: ListPlace<T>): void {
    if (place.isDrawn) return;
    if (place.view) this.container.insert(place.view);
    else place.view = this.container.createEmbeddedView(this.template, { $implicit: place.entry });
    place.item.append(...(place.view.rootNodes as Node[]));
    place.item.style.height = '';
    place.isDrawn = true;
    this.viewed.delete(place);
    this.viewed.add(place);
  }

  private clear(places: ListPlace<T>[]): void {
    const heights = places.map(({ item }) => item.getBoundingClientRect().height);
    places.forEach((place, i) => {
      place.item.style.height = `${heights[i]}px`;
      this.container.detach(this.container.indexOf(place.view!));
      place.isDrawn = false;
    });
    for (const place of this.viewed) {
      if (this.viewed.size <= MOST_VIEWS) break;
      if (place.isDrawn) continue;
      place.view?.destroy();
      place.view = undefined;
      this.viewed.delete(place);
    }
  }

  /** The first entries tell how high the others will be, for a scroll bar that tells the truth. */
  private expectHeight(): void {
    if (this.list.style.getPropertyValue('--entry-height') || !this.viewed.size) return;
    const heights = [...this.viewed].map(({ item }) => item.getBoundingClientRect().height);
    const mean = heights.reduce((sum, height) => sum + height) / heights.length;
    this.list.style.setProperty('--entry-height', `${mean}px`);
  }
}

/** In this turn. */
let leftAtOnce = AT_ONCE;
let latestFrame = 0;
let frameBegan = 0;

/** A record that was loaded anew is still the same entry. */
function idOf(entry: object): unknown {
  return (entry as { id?: unknown }).id ?? entry;
}

function hasFocus({ item }: ListPlace<unknown>): boolean {
  return item.contains(document.activeElement);
}
