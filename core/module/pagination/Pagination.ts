/** How many entries the server sends at a time. */
export const PAGE_SIZE = 5;

/**
 * The pages of a long list. The bar turns them; whoever shows the list loads the page while `loading` is true, and
 * tells how that has ended.
 */
export class Pagination {
  /** From 1. */
  currentPage = 1;
  /** Of all entries, on the server. */
  amount = 0;
  loading = false;
  private step = 0;

  get totalPages(): number {
    return Math.max(1, Math.ceil(this.amount / PAGE_SIZE));
  }

  get shown(): boolean {
    return this.totalPages > 1;
  }

  onNextPage(): void {
    this.turn(1);
  }

  onPrevPage(): void {
    this.turn(-1);
  }

  /** The page has been loaded or, with an error, the one before stays. */
  notify(error?: unknown): void {
    if (error) this.currentPage -= this.step;
    this.loading = false;
  }

  private turn(step: number): void {
    if (this.loading) return;
    this.step = step;
    this.currentPage += step;
    this.loading = true;
  }
}
