import { expect } from 'vitest';

/** Requests tell how long ago something was, and take their time. */
const TOLERANCE_MS = 60_000;

/** When the guard did what, by the clock of the test. */
export class Diary {
  private readonly pages = new Map<string, { from: number; to: number }>();

  constructor(private readonly now: () => number) {}

  async note<T>(act: string, work: () => Promise<T>): Promise<T> {
    const from = this.now();
    const result = await work();
    this.pages.set(act, { from, to: this.now() });
    return result;
  }

  expectTime(act: string, time: string | undefined): void {
    const { from, to } = this.pages.get(act)!;
    expect(Date.parse(time!), `${act}: ${time}`).toBeGreaterThan(from - TOLERANCE_MS);
    expect(Date.parse(time!), `${act}: ${time}`).toBeLessThan(to + TOLERANCE_MS);
  }
}
