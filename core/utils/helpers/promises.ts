type Deregister = (() => unknown) | null | undefined;

export function isPromise(value: unknown): value is PromiseLike<unknown> {
  return typeof (value as PromiseLike<unknown> | null | undefined)?.then === 'function';
}

/** The value itself when it is a promise, otherwise one that is done already. */
export function promise<T>(value: T): T extends PromiseLike<unknown> ? T : Promise<void>;
export function promise(value: unknown): unknown {
  return isPromise(value) ? value : Promise.resolve();
}

/** For callbacks where nothing is to happen. */
export function emptyFn(): void {}

/** Calls the function without arguments, whatever it is called with. */
export function strip<T>(callback: () => T): () => T {
  return () => callback();
}

/** Runs and empties a list of functions that each undo one registration. */
export function deregister(list: Deregister[] | null | undefined): void {
  if (!Array.isArray(list)) return;
  for (const undo of list) if (typeof undo === 'function') undo();
  list.length = 0;
}

/** One function that ends all registrations of a list, for the end of a screen. */
export function hooks(list: Deregister[]): () => void {
  return () => deregister(list);
}

/** Runs the functions one after the other, each with the result of the one before it. */
export async function awaitDeregister(list: ((previous?: never) => unknown)[] | null | undefined): Promise<unknown> {
  if (!Array.isArray(list)) return undefined;
  // Emptied at once, so that whatever registers meanwhile is kept for the next time.
  const pending = list.splice(0).filter((undo) => typeof undo === 'function');
  let result: unknown;
  for (const undo of pending) result = await undo(result as never);
  return result;
}
