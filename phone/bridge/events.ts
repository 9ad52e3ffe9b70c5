import { later } from 'phone/bridge/browser';
import { awake } from 'phone/bridge/page';

const READY = 'deviceready';
let readyEvent: Event | undefined;
const heard = new Set<string>();
const kept = new Map<string, () => void>();

/** A listener that comes after the phone was ready runs at once, one that others wait for is noticed. */
export function keepReadyEvent(): void {
  document.addEventListener = function (
    type: string,
    listener: EventListenerOrEventListenerObject | null,
    options?: boolean | AddEventListenerOptions,
  ): void {
    // The loader of the app listens earlier, and is not the one who waits for news.
    if (readyEvent) heard.add(type);
    const fire = kept.get(type);
    kept.delete(type);
    if (fire) later(fire);
    if (type !== READY || !readyEvent) {
      // Looked up at each call: by then the app's libraries have their own.
      EventTarget.prototype.addEventListener.call(document, type, listener, options);
    } else if (typeof listener === 'function') {
      listener.call(document, readyEvent);
    } else {
      listener?.handleEvent(readyEvent);
    }
  };
}

export function fireReady(): void {
  readyEvent = new Event(READY);
  document.dispatchEvent(readyEvent);
}

export function isReady(): boolean {
  return !!readyEvent;
}

/** For what must not be missed: it waits until the app listens. */
export function fireWhenHeard(type: string, details: object): void {
  const fire = () => fireOnDocument(type, details);
  if (heard.has(type)) fire();
  else kept.set(type, fire);
}

export function fireOnDocument(type: string, details: object = {}): void {
  awake.pass(() => document.dispatchEvent(Object.assign(new Event(type), details)));
}

export function fireOnWindow(type: string, details: object = {}): void {
  awake.pass(() => window.dispatchEvent(Object.assign(new Event(type), details)));
}
