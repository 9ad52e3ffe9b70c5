const ENTRY_WIDTH = 80;
/** Back button and menu button. */
const RESERVED_WIDTH = 100;
const NORMAL_TEXT_SIZE = 16;
const WITHOUT_MEASURE = 4;

/**
 * How many entries the bar has room for. The buttons that are drawn already count with their real width.
 * With larger text an entry needs more room.
 */
export function entriesThatFit(
  screenWidth: number | undefined,
  buttonWidths: number[],
  textSize = NORMAL_TEXT_SIZE,
): number {
  if (!screenWidth) return WITHOUT_MEASURE;
  const entryWidth = (ENTRY_WIDTH * textSize) / NORMAL_TEXT_SIZE;
  const available = screenWidth - RESERVED_WIDTH;
  const estimate = Math.round(available / entryWidth);

  let taken = 0;
  let drawn = 0;
  for (const width of buttonWidths) {
    if (taken + width >= available) continue;
    taken += width;
    drawn++;
  }
  return taken ? Math.max(estimate, drawn + Math.round((available - taken) / entryWidth)) : estimate;
}
