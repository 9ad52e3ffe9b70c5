import type { ShiftCase } from 'core/module/shifts/ShiftCase';

/** Adds the shifts that the list lacks. Of those that it has, only a swap request is new. */
export function mergeShiftCases(list: ShiftCase[], others: readonly ShiftCase[]): ShiftCase[] {
  for (const other of others) {
    const known = list.find(({ id }) => id === other.id);
    if (!known) list.push(other);
    else if (other.swapRequest) known.swapRequest = other.swapRequest;
  }
  return list;
}
