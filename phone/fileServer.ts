// A real web view serves the phone's files to its page. Here this service worker does.
import { SERVED_FILES } from 'phone/files/addresses';
import { FileStore, tidyPath } from 'phone/files/FileStore';

interface Scope extends EventTarget {
  skipWaiting(): Promise<void>;
  clients: { claim(): Promise<void> };
}

interface LastingEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}

interface FetchEvent extends Event {
  request: Request;
  respondWith(response: Promise<Response>): void;
}

const scope = globalThis as unknown as Scope;
const files = new FileStore();
// Without skipWaiting a new worker would wait until the pages under the old one are closed.
scope.addEventListener('install', (event) => (event as LastingEvent).waitUntil(scope.skipWaiting()));
// A page opened before the worker was active stays without it until the next load, unless it is
// claimed.
scope.addEventListener('activate', (event) => (event as LastingEvent).waitUntil(scope.clients.claim()));
// Any message, whatever it holds, claims the pages again.
scope.addEventListener('message', (event) => (event as LastingEvent).waitUntil(scope.clients.claim()));
scope.addEventListener('fetch', (event) => {
  const fetching = event as FetchEvent;
  const { pathname, origin } = new URL(fetching.request.url);
  // Returning without respondWith leaves the request to the browser's normal loading.
  if (origin !== location.origin || !pathname.startsWith(`${SERVED_FILES}/`)) return;
  fetching.respondWith(serve(files, pathname.slice(SERVED_FILES.length)));
});

async function serve(files: FileStore, path: string): Promise<Response> {
  try {
    // The store wants plain paths, so "/a%20b.txt" is read as "/a b.txt". Decoding stands inside
    // the try: a malformed "%" ends as a 404 too.
    const file = await files.read(tidyPath(decodeURIComponent(path)));
    return new Response(file, { headers: { 'Content-Type': file.type || 'application/octet-stream' } });
  } catch {
    return new Response('No such file', { status: 404 });
  }
}
