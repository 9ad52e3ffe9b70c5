import { clearTimer, listen, setRepeating, setTimer } from 'phone/bridge/browser';
import { Gate } from 'phone/bridge/Gate';

/** Closed while the system gives the page no time: its timers, call-backs and replies wait. */
export const awake = new Gate();
/** Closed while nobody can see the page: it is not drawn. */
export const visible = new Gate();

/** Puts the gates before all that the page waits for. To be called before the app's libraries wrap the same functions. */
export function holdPage(): void {
  holdTimers();
  holdFrames();
  holdReplies();
}

function holdTimers(): void {
  type Handler = (...args: unknown[]) => void;
  const clear = (timer?: number) => {
    awake.forget(timer);
    clearTimer(timer);
  };
  Object.assign(window, {
    setTimeout: (handler: Handler, ms?: number, ...args: unknown[]): number => {
      const timer = Number(setTimer(() => awake.pass(() => handler(...args), timer), ms));
      return timer;
    },
    // However long the page has slept, it owes only one turn.
    setInterval: (handler: Handler, ms?: number, ...args: unknown[]): number => {
      const timer = Number(setRepeating(() => awake.pass(() => handler(...args), timer), ms));
      return timer;
    },
    clearTimeout: clear,
    clearInterval: clear,
  });
}

function holdFrames(): void {
  const request = window.requestAnimationFrame.bind(window);
  const cancel = window.cancelAnimationFrame.bind(window);
  window.requestAnimationFrame = (draw) => {
    const frame = request((time) => visible.pass(() => draw(time), frame));
    return frame;
  };
  window.cancelAnimationFrame = (frame) => {
    visible.forget(frame);
    cancel(frame);
  };
}

const REPLY_EVENTS = ['readystatechange', 'progress', 'load', 'error', 'timeout', 'abort', 'loadend'];

function holdReplies(): void {
  const repeated = new WeakSet<Event>();
  const hold = (event: Event) => {
    if (awake.isFree || repeated.has(event)) return;
    event.stopImmediatePropagation();
    const copy = copyOf(event);
    repeated.add(copy);
    awake.pass(() => event.target!.dispatchEvent(copy));
  };
  window.XMLHttpRequest = new Proxy(XMLHttpRequest, {
    construct: (maker, args) => {
      const request = Reflect.construct(maker, args) as XMLHttpRequest;
      // These come before whatever the app registers.
      for (const type of REPLY_EVENTS) listen(request, type, hold);
      return request;
    },
  });
  const fetch = window.fetch.bind(window);
  window.fetch = async (...args) => {
    try {
      return await fetch(...args);
    } finally {
      await new Promise<void>((resolve) => awake.pass(resolve));
    }
  };
}

function copyOf(event: Event): Event {
  return event instanceof ProgressEvent ? new ProgressEvent(event.type, event) : new Event(event.type);
}
