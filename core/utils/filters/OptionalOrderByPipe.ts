import { Pipe, PipeTransform } from '@angular/core';

let collator: Intl.Collator | undefined;

/** A new list, sorted by a text property; entries without that text come last. Disabled: the list itself. */
export function optionalOrderBy<T extends object>(
  list: readonly T[],
  property: keyof T,
  reversed = false,
  disabled = false,
): readonly T[] {
  if (disabled) return list;
  const direction = reversed ? -1 : 1;
  const { compare } = (collator ??= new Intl.Collator());
  return [...list].sort((a, b) => {
    const first = a[property];
    const second = b[property];
    if (!first || !second) return Number(!first) - Number(!second);
    return direction * compare(String(first), String(second));
  });
}

@Pipe({ name: 'optionalOrderBy', pure: false })
export class OptionalOrderByPipe implements PipeTransform {
  readonly transform = optionalOrderBy;
}
