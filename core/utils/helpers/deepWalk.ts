export interface Visited {
  value: unknown;
  /** Not set for the value where the walk starts, like `holder`. */
  key?: string;
  holder?: Record<string, unknown>;
  path: string[];
  /** The value is one of those that hold it; it is never entered. */
  circular: boolean;
}

/**
 * Visits a value and all that is nested in it, each before what it holds. A list at the start is not visited itself.
 * The visitor answers false to leave out what a value holds.
 */
export function deepWalk(start: unknown, visit: (visited: Visited) => unknown): void {
  const holders: unknown[] = [];

  const enter = (value: unknown, path: string[]): void => {
    if (typeof value !== 'object' || value === null) return;
    const holder = value as Record<string, unknown>;
    holders.push(value);
    for (const key of Object.keys(holder)) {
      // The visitor may have deleted it meanwhile.
      if (!Object.hasOwn(holder, key)) continue;
      const nested = holder[key];
      const nestedPath = [...path, key];
      const circular = holders.includes(nested);
      if (visit({ value: nested, key, holder, path: nestedPath, circular }) !== false && !circular) {
        enter(nested, nestedPath);
      }
    }
    holders.pop();
  };

  if (Array.isArray(start) || visit({ value: start, path: [], circular: false }) !== false) enter(start, []);
}
