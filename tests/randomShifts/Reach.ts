import { clock } from 'phone/testing/clock';

interface Span {
  from: number;
  to: number;
}

/** When the server could hear the phone, and answer it. */
export class Reach {
  isOpen = false;
  /** Since when it could not, for sure. */
  lostAt?: number;
  private readonly spans: Span[] = [];

  note(isOpen: boolean): void {
    if (isOpen === this.isOpen) return;
    const now = clock.now();
    this.isOpen = isOpen;
    this.lostAt = isOpen ? undefined : now;
    if (isOpen) this.spans.push({ from: now, to: Infinity });
    else this.spans.at(-1)!.to = now;
  }

  /** When it could again, the last time. */
  get since(): number {
    return this.spans.at(-1)?.from ?? clock.now();
  }

  /** For so long without a break. */
  lasted(ms: number, from: number, to = clock.now()): boolean {
    return this.spans.some((span) => Math.min(span.to, to) - Math.max(span.from, from) >= ms);
  }
}
