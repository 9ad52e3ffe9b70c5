import { optionalOrderBy } from 'core/utils/filters/OptionalOrderByPipe';
import * as _ from 'core/utils/_';
import { deepWalk } from 'core/utils/helpers/deepWalk';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectTextEntry } from 'core/utils/forms/select/SelectTextEntry';

export type AnyChoice = SelectEntry | SelectTextEntry;

export function isText(entry: AnyChoice): entry is SelectTextEntry {
  return entry instanceof SelectTextEntry;
}

export function isChosen(entry: AnyChoice): boolean {
  return isText(entry) ? !!entry.value : !!entry.checked;
}

/** Resets every entry but the selected one. */
export function deselectSingleChoice(entries: readonly AnyChoice[], selection: AnyChoice): void {
  for (const entry of entries) {
    if (entry.$s.h === selection.$s.h) continue;
    if (isText(entry)) entry.value = undefined;
    else entry.checked = false;
  }
}

/** Takes over the outcome of the dialog, place by place: its copies stand in the order of the caller's entries. */
export function syncLists(copies: readonly AnyChoice[], entries: readonly AnyChoice[]): void {
  entries.forEach((entry, place) => {
    const copy = copies[place];
    if (isText(entry)) entry.value = (copy as SelectTextEntry).value;
    else entry.checked = (copy as SelectEntry).checked;
  });
}

export function listChanged(entries: readonly AnyChoice[], copies: readonly AnyChoice[]): boolean {
  return copies.some((copy, place) => stateOf(copy) !== stateOf(entries[place]));
}

function stateOf(entry: AnyChoice): string | boolean | undefined {
  return isText(entry) ? entry.value : entry.checked;
}

/** What the dialog shows of its entries. */
export function shownChoices(
  entries: readonly AnyChoice[],
  { search, isReversed, fixedOrder }: { search: string; isReversed: boolean; fixedOrder: boolean },
): readonly AnyChoice[] {
  const sorted = optionalOrderBy(entries, 'name', isReversed, fixedOrder);
  return search ? sorted.filter((entry) => mentions(entry, search)) : sorted;
}

/** Whether a text of the entry, or of the record it stands for, contains the search. */
function mentions(entry: AnyChoice, search: string): boolean {
  const seen = new Set<unknown>();
  let found = false;
  deepWalk(entry, ({ value, key }) => {
    if (found || key === '$s' || seen.has(value)) return false;
    if (typeof value === 'object') seen.add(value);
    found = _.containsString(value, search, true);
    return !found;
  });
  return found;
}
