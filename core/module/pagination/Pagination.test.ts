/*
 * Checks the page arithmetic at its borders and the lock that `loading` puts on turning pages
 * until `notify` is called.
 */
import { Pagination } from 'core/module/pagination/Pagination';

it.each([
  [0, 1],
  [5, 1],
  [6, 2],
  [11, 3],
])('%i entries stand on %i pages, and one page needs no bar', (amount, totalPages) => {
  const pages = Object.assign(new Pagination(), { amount });
  expect(pages).toMatchObject({ totalPages, shown: totalPages > 1 });
});

it('A page is turned once at a time, and back when it cannot be loaded', () => {
  const pages = Object.assign(new Pagination(), { amount: 20 });
  pages.onNextPage();
  // Ignored, since the first turn is still loading: the page is 2, not 3.
  pages.onNextPage();
  expect(pages).toMatchObject({ currentPage: 2, loading: true });
  pages.notify();
  for (const turn of ['onNextPage', 'onPrevPage'] as const) {
    pages[turn]();
    // The page moves to 3 or 1 at once; the error then takes back exactly that step.
    expect(pages.currentPage).not.toBe(2);
    pages.notify(new Error('No connection'));
    expect(pages).toMatchObject({ currentPage: 2, loading: false });
  }
});
