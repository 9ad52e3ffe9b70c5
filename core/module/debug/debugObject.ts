/** What developers find as `$debug` in the console of the web view. It is there once their tools are switched on. */
interface DebugObject {
  /** Raises the manual alarm, like the alarm button of the phone. */
  sosButton?: () => unknown;
}

const page = globalThis as { $debug?: DebugObject };

export function debugObject(): DebugObject | undefined {
  return page.$debug;
}

export function createDebugObject(): void {
  page.$debug = {};
}
