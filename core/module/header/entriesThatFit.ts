const WITHOUT_MEASURE = 4;

/** How many entries the bar has room for, the most important ones first. The next one may be narrower, but waits too. */
export function entriesThatFit(room: number | undefined, widths: readonly number[]): number {
  if (!room) return WITHOUT_MEASURE;
  let taken = 0;
  const tooMany = widths.findIndex((width) => (taken += width) > room);
  return tooMany < 0 ? widths.length : tooMany;
}
