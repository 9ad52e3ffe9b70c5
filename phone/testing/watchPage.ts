/*
 * Reports to the shared `UnderWay` what a page waits for: requests, storage and database calls,
 * file reading and messages. Wrappers around the browser's own classes and methods tell it when
 * something starts, and that it has ended once a promise settles, an event fires or a message
 * arrives. The page still gets the results of the real calls.
 */
import { type UnderWay, watchFetch } from 'phone/testing/UnderWay';

type Calls = Record<string, (...args: unknown[]) => unknown>;

/** Calls that are done when their promise settles. */
const PROMISES: Record<string, string[]> = {
  StorageManager: ['getDirectory'],
  FileSystemDirectoryHandle: ['getDirectoryHandle', 'getFileHandle', 'removeEntry'],
  FileSystemFileHandle: ['getFile', 'createWritable'],
  FileSystemWritableFileStream: ['write', 'truncate', 'close'],
  Blob: ['text', 'arrayBuffer'],
  Response: ['text', 'json', 'arrayBuffer', 'blob'],
};

/** Calls that are done with one of these events, of what they give back or of their own object. */
const EVENTS: Record<string, { calls: string[]; ends: string[] }> = {
  IDBFactory: { calls: ['open', 'deleteDatabase'], ends: ['success', 'error'] },
  IDBDatabase: { calls: ['transaction'], ends: ['complete', 'abort'] },
  FileReader: { calls: ['readAsText', 'readAsDataURL', 'readAsArrayBuffer'], ends: ['loadend'] },
};

/** Notes whatever the page waits for that is no timer. To be called before the page has any other script. */
export function watchPage(work: UnderWay): void {
  watchFetch(work);
  watchRequests(work);
  watchMessages(work);
  for (const [type, calls] of Object.entries(PROMISES)) {
    wrap(type, calls, (name, call) => {
      const end = work.begin(name);
      const result = call() as Promise<unknown>;
      // Success and failure both end the work, and the caller gets the very same promise with its
      // outcome unchanged.
      result.then(end, end);
      return result;
    });
  }
  for (const [type, { calls, ends }] of Object.entries(EVENTS)) {
    wrap(type, calls, (name, call, object) => {
      const result = call() as EventTarget | undefined;
      // `open` and `transaction` give back an object that fires the events, while a reader's
      // methods give back nothing, so there the reader itself is listened to.
      work.until(result ?? object, name, ...ends);
      return result;
    });
  }
}

function wrap(
  type: string,
  names: string[],
  around: (name: string, call: () => unknown, object: EventTarget) => unknown,
): void {
  const { prototype } = (globalThis as unknown as Record<string, { prototype: Calls }>)[type];
  for (const name of names) {
    const call = prototype[name];
    prototype[name] = function (this: EventTarget, ...args: unknown[]) {
      return around(`${type}.${name}`, () => call.apply(this, args), this);
    };
  }
}

function watchRequests(work: UnderWay): void {
  globalThis.XMLHttpRequest = class extends XMLHttpRequest {
    private address = '';
    private end?: () => void;

    constructor() {
      super();
      this.addEventListener('loadend', () => this.end?.());
    }

    /**
     * The default for `isAsync` matters: all five arguments are passed on, and an explicit
     * undefined there would make the request synchronous.
     */
    override open(method: string, url: string | URL, isAsync = true, user?: string | null, password?: string | null) {
      this.address = String(url);
      super.open(method, url, isAsync, user, password);
    }

    override send(body?: XMLHttpRequestBodyInit | Document | null) {
      const { end, headers } = work.beginRequest(this.address);
      // Headers can only be set between `open` and `send`.
      for (const [name, value] of headers) this.setRequestHeader(name, value);
      // Set before sending, since a synchronous request fires `loadend` while `send` still runs.
      this.end = end;
      super.send(body);
    }
  };
}

/** The phone's bridge is a channel of messages, and its databases a thread that answers each of them. */
function watchMessages(work: UnderWay): void {
  globalThis.MessageChannel = class extends MessageChannel {
    constructor() {
      super();
      connect(this.port1, this.port2);
      connect(this.port2, this.port1);
    }
  };
  globalThis.Worker = class extends Worker {
    constructor(address: string | URL, options?: WorkerOptions) {
      super(address, options);
      connect(this, this);
    }
  };

  function connect(sender: MessagePort | Worker, receiver: MessagePort | Worker): void {
    const ends: (() => void)[] = [];
    const post = sender.postMessage.bind(sender) as (...args: unknown[]) => void;
    sender.postMessage = (...args: unknown[]) => {
      ends.push(work.begin(sender instanceof Worker ? 'message to a thread' : 'message'));
      post(...args);
    };
    // Messages arrive in the order they were posted, so the oldest entry belongs to this one. A
    // worker stands on both sides: two messages to it leave two entries, and its first answer ends
    // the first.
    receiver.addEventListener('message', () => ends.shift()?.());
    // After an error the answers may never come, so everything still open ends at once.
    receiver.addEventListener('error', () => ends.splice(0).forEach((end) => end()));
  }
}
