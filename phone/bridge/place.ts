/** Puts a facility where the app looks for it: a path of names below the page's global object. */
export function place(path: string, facility: unknown): void {
  const names = path.split('.');
  const last = names.pop()!;
  let holder = globalThis as unknown as Record<string, unknown>;
  for (const name of names) {
    if (!holder[name]) define(holder, name, {});
    holder = holder[name] as Record<string, unknown>;
  }
  define(holder, last, facility);
}

/** Defined, not assigned: the browser has read-only members of some of these names. */
function define(holder: object, name: string, value: unknown): void {
  Object.defineProperty(holder, name, { value, configurable: true, enumerable: true, writable: true });
}
