import { later } from 'phone/bridge/browser';

const OWN_FILES = /^(assets\/.*|_app_file_\/.*|_app_content_\/.*|[^/]*)$/;

const NOWHERE = 'about:blank';

/** Whether the app's page brings the file along, as every phone's package does; all else comes from the network. */
export function isOwnFile(address: string, page: string): boolean {
  const url = new URL(address, page);
  if (url.protocol === 'blob:' || url.protocol === 'data:') return true;
  const folder = new URL('.', page);
  return url.origin === folder.origin && url.pathname.startsWith(folder.pathname)
    ? OWN_FILES.test(url.pathname.slice(folder.pathname.length))
    : false;
}

/** Cuts the page from the network: requests that run and requests that come fail as they do without a connection. */
export class NetworkCut {
  private isCut = false;
  private readonly running = new Set<XMLHttpRequest>();
  private readonly cutSignals = new Set<AbortController>();
  // The browser's own, to be called on a request.
  /* eslint-disable @typescript-eslint/unbound-method */
  private readonly open = XMLHttpRequest.prototype.open;
  private readonly send = XMLHttpRequest.prototype.send;
  /* eslint-enable @typescript-eslint/unbound-method */
  private readonly fetch = globalThis.fetch.bind(globalThis);

  /** To be called before the app's libraries wrap the same functions. */
  install(): void {
    this.watchRequests();
    globalThis.fetch = (input, init) => this.request(input, init);
  }

  set(isCut: boolean): void {
    this.isCut = isCut;
    if (!isCut) return;
    for (const request of this.running) this.failNow(request);
    for (const signal of this.cutSignals) signal.abort();
  }

  private watchRequests(): void {
    const { open, send, running } = this;
    const addresses = new WeakMap<XMLHttpRequest, string>();
    const failNow = (request: XMLHttpRequest) => this.failNow(request);
    const isCut = () => this.isCut;

    XMLHttpRequest.prototype.open = function (
      method: string,
      url: string | URL,
      isAsync: boolean = true,
      user?: string | null,
      password?: string | null,
    ): void {
      addresses.set(this, String(url));
      Reflect.deleteProperty(this, 'readyState'); // of an earlier failure
      open.call(this, method, url, isAsync, user, password);
    };
    XMLHttpRequest.prototype.send = function (body) {
      if (isOwnFile(addresses.get(this) ?? '', document.baseURI)) return send.call(this, body);
      if (isCut()) return failNow(this);
      running.add(this);
      this.addEventListener('loadend', () => running.delete(this), { once: true });
      return send.call(this, body);
    };
  }

  /** Ends like a request that found no network, yet without the browser's complaint in the console. */
  private failNow(request: XMLHttpRequest): void {
    this.running.delete(request);
    this.open.call(request, 'GET', NOWHERE, true); // opened anew, a running request ends without an event
    later(() => {
      Object.defineProperty(request, 'readyState', { value: XMLHttpRequest.DONE, configurable: true });
      for (const type of ['readystatechange', 'error', 'loadend']) request.dispatchEvent(new ProgressEvent(type));
    });
  }

  async request(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
    const request = new Request(input, init);
    if (isOwnFile(request.url, document.baseURI)) return this.fetch(request);
    const cut = new AbortController();
    this.cutSignals.add(cut);
    try {
      if (this.isCut) cut.abort();
      return await this.fetch(request, { signal: AbortSignal.any([request.signal, cut.signal]) });
    } catch (error) {
      throw cut.signal.aborted ? new TypeError('Failed to fetch') : error;
    } finally {
      this.cutSignals.delete(cut);
    }
  }
}
