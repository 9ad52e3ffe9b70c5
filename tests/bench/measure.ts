import { it } from 'vitest';

/** A line of the table that `npm run bench` prints. */
export interface Line {
  what: string;
  value: number;
  unit: string;
  /** What we want at most, or with `atLeast` at least. */
  aim?: number;
  atLeast?: boolean;
}

declare module 'vitest' {
  interface TaskMeta {
    lines?: Line[];
  }
}

/** A measurement runs as a test, because tests have the app, the server and the browser at hand. */
export function measure(name: string, work: () => Promise<Line[]>): void {
  it(name, async ({ task }) => {
    task.meta.lines = await work();
  });
}

export function median(values: readonly number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  const middle = sorted.length >> 1;
  return sorted.length % 2 ? sorted[middle] : (sorted[middle - 1] + sorted[middle]) / 2;
}

export async function timed(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
