/** What scrolls an element: the content of its screen, or in a dialog any element around it. */
export async function scrollerOf(element: Element): Promise<HTMLElement | undefined> {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    if (parent.localName === 'ion-content') return (parent as HTMLIonContentElement).getScrollElement();
    if (/auto|scroll/.test(getComputedStyle(parent).overflowY)) return parent;
  }
  return undefined;
}
