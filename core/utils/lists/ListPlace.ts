import type { EmbeddedViewRef } from '@angular/core';

export interface ListContext<T> {
  $implicit: T;
}

/** The item of one entry. It keeps its height while nothing is drawn in it. */
export class ListPlace<T> {
  readonly item = document.createElement('li');
  /** Also while it is not drawn: a card that was unfolded is still so when the user comes back to it. */
  view?: EmbeddedViewRef<ListContext<T>>;
  isDrawn = false;

  constructor(public entry: T) {}

  get top(): number {
    return this.item.getBoundingClientRect().top;
  }

  get bottom(): number {
    return this.item.getBoundingClientRect().bottom;
  }
}

/** The places of which any part lies between two heights on the screen. They stand one below the other. */
export function placesBetween<T>(places: readonly ListPlace<T>[], top: number, bottom: number): ListPlace<T>[] {
  let [first, end] = [0, places.length];
  while (first < end) {
    const middle = (first + end) >> 1;
    if (places[middle].bottom > top) end = middle;
    else first = middle + 1;
  }
  let next = first;
  while (next < places.length && places[next].top < bottom) next++;
  return places.slice(first, next);
}
