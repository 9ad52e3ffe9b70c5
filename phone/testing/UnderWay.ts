const REQUEST_HEADER = 'Phone-Request';
const TIME_HEADER = 'Phone-Time';

let count = 0;

/** What a page is really doing, beside waiting for a time. */
export class UnderWay {
  /** Requests to the server, which may keep them waiting. */
  readonly requests = new Set<string>();
  /** How often that has changed. */
  changes = 0;
  /** All else, by what it is. */
  private readonly works = new Map<symbol, string>();

  /** Goes to the server with each request, as long as the clock is stopped. */
  constructor(private readonly stoppedTime: () => number | undefined = () => undefined) {}

  get names(): string[] {
    return [...this.works.values()];
  }

  /** Gives back what ends it. */
  begin(name: string): () => void {
    const work = Symbol(name);
    this.works.set(work, name);
    return () => void this.works.delete(work);
  }

  /** Ends with the first of these events. */
  until(target: EventTarget, name: string, ...ends: string[]): void {
    const end = this.begin(name);
    for (const type of ends) target.addEventListener(type, end, { once: true });
  }

  beginRequest(address: string): { end: () => void; headers: [string, string][] } {
    const { pathname } = new URL(address, globalThis.location?.href);
    if (!pathname.startsWith('/api/')) return { end: this.begin(`request to ${pathname}`), headers: [] };
    const request = `${++count}-${Math.random()}`; // another page has its own first request
    this.requests.add(request);
    this.changes++;
    const time = this.stoppedTime();
    const end = () => {
      if (this.requests.delete(request)) this.changes++;
    };
    return {
      end,
      headers: [[REQUEST_HEADER, request], ...(time ? [[TIME_HEADER, String(time)] as [string, string]] : [])],
    };
  }
}

export function watchFetch(work: UnderWay): void {
  const send = globalThis.fetch.bind(globalThis);
  globalThis.fetch = async (input, init) => {
    const [address, own] = input instanceof Request ? [input.url, input.headers] : [input.toString()];
    const { end, headers } = work.beginRequest(address);
    const all = new Headers(init?.headers ?? own);
    for (const [name, value] of headers) all.set(name, value);
    try {
      const reply = await send(input, { ...init, headers: all });
      reply.clone().arrayBuffer().then(end, end);
      return reply;
    } catch (error) {
      end();
      throw error;
    }
  };
}
