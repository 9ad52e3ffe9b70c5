const READY = 'deviceready';
let readyEvent: Event | undefined;

/** A listener that comes after the phone was ready runs at once. */
export function keepReadyEvent(): void {
  document.addEventListener = function (
    type: string,
    listener: EventListenerOrEventListenerObject | null,
    options?: boolean | AddEventListenerOptions,
  ): void {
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

export function fireOnDocument(type: string, details: object = {}): void {
  document.dispatchEvent(Object.assign(new Event(type), details));
}

export function fireOnWindow(type: string, details: object = {}): void {
  window.dispatchEvent(Object.assign(new Event(type), details));
}
