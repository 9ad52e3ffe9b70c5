import { ListPlace, placesBetween } from 'core/utils/lists/ListPlace';

/** Rounding of heights. */
const SAME_PX = 1;

/**
 * Changes a list so that what the user looks at stays where it is, whatever comes or goes above it.
 * Who has not scrolled into the list yet sees it from its beginning.
 */
export function keepPlace<T>(
  scroller: HTMLElement,
  list: HTMLElement,
  places: readonly ListPlace<T>[],
  change: () => void,
): void {
  const { top, bottom } = scroller.getBoundingClientRect();
  const { top: begin, bottom: end } = list.getBoundingClientRect();
  if (begin >= top) return change();

  const seen = placesBetween(places, top, bottom).map((place) => {
    const { previousSibling, nextSibling } = place.item;
    return { place, before: place.top, previousSibling, nextSibling };
  });
  change();
  const left = seen.filter(({ place }) => place.item.isConnected);
  // One that went elsewhere on its own must not take the user along.
  const stayed = left.find(
    ({ place: { item }, previousSibling, nextSibling }) =>
      (!!previousSibling && item.previousSibling === previousSibling) || item.nextSibling === nextSibling,
  );
  const mark = stayed ?? left[0];
  const isAbove = end <= top;
  if (!mark && !isAbove) return;
  const moved = mark ? mark.place.top - mark.before : list.getBoundingClientRect().bottom - end;
  if (Math.abs(moved) >= SAME_PX) scroller.scrollTop += moved;
}

/** Who looks at the end of the content still does after its entries have found their height. */
export function keepEnd(scroller: HTMLElement, change: () => void): boolean {
  const { scrollTop, clientHeight, scrollHeight } = scroller;
  if (!scrollTop || scrollTop + clientHeight < scrollHeight - SAME_PX) return false;
  change();
  scroller.scrollTop = scroller.scrollHeight;
  return true;
}
