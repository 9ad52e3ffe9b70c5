// The browser's own functions, taken before the app's libraries replace them. What runs through them runs outside
// Angular's zone, as the calls of a real phone do.

export let setTimer: typeof setTimeout;
export let clearTimer: typeof clearTimeout;
export let setRepeating: typeof setInterval;
export let clearRepeating: typeof clearInterval;

/** Once more, when a test has put its clock in their place. */
export function takeTimers(): void {
  setTimer = globalThis.setTimeout.bind(globalThis);
  clearTimer = globalThis.clearTimeout.bind(globalThis);
  setRepeating = globalThis.setInterval.bind(globalThis);
  clearRepeating = globalThis.clearInterval.bind(globalThis);
}
takeTimers();

// eslint-disable-next-line @typescript-eslint/unbound-method -- called on the target
const addListener = EventTarget.prototype.addEventListener;

/** A capturing listener comes before the others. */
export function listen<E extends Event>(
  target: EventTarget,
  type: string,
  listener: (event: E) => void,
  capture = false,
): void {
  addListener.call(target, type, listener as EventListener, capture);
}

const waiting: (() => void)[] = [];
const { port1, port2 } = new MessageChannel();
port1.onmessage = () => waiting.shift()?.();

/** Runs the work next, in order. A message, because the browser slows the timers of a page that nobody looks at. */
export function later(work: () => void): void {
  waiting.push(work);
  port2.postMessage(undefined);
}

export function wait(ms: number): Promise<void> {
  return new Promise((resolve) => setTimer(resolve, ms));
}
