/** A checkpoint or card as the app has it, or as the server sends it. */
export interface Readable {
  classifier?: string;
  identifier?: string;
}

/** What developers find as `$debug` in the console of the web view. It is there once their tools are switched on. */
export interface DebugObject {
  /** Raises the manual alarm, like the alarm button of the phone. */
  sosButton?: () => unknown;
  /** A service by its name. Whoever adds a member waits for this one. */
  inject?: (name: string) => unknown;
  /** As if the tag had been read. */
  scanTag?: (tag?: string | Readable) => void;
}

const page = globalThis as { $debug?: DebugObject };

export function debugObject(): DebugObject | undefined {
  return page.$debug;
}

export function createDebugObject(): DebugObject {
  return (page.$debug = {});
}
