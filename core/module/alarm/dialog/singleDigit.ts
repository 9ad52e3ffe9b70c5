const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** A duration in as little room as possible: "59s", "2m", "1h". */
export function singleDigit(ms: number | undefined): string | undefined {
  if (ms === undefined) return undefined;
  if (ms < MINUTE) return `${Math.round(ms / 1000)}s`;
  if (ms < HOUR) return `${Math.round(ms / MINUTE)}m`;
  return `${Math.round(ms / HOUR)}h`;
}
