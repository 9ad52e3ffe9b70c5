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

/** A real web view serves the phone's files to its page. Here a service worker does: this same script. */
export function serveFiles(): void {
  const scope = globalThis as unknown as Scope;
  const files = new FileStore();
  scope.addEventListener('install', (event) => (event as LastingEvent).waitUntil(scope.skipWaiting()));
  scope.addEventListener('activate', (event) => (event as LastingEvent).waitUntil(scope.clients.claim()));
  scope.addEventListener('message', (event) => (event as LastingEvent).waitUntil(scope.clients.claim()));
  scope.addEventListener('fetch', (event) => {
    const fetching = event as FetchEvent;
    const { pathname, origin } = new URL(fetching.request.url);
    if (origin !== location.origin || !pathname.startsWith(`${SERVED_FILES}/`)) return;
    fetching.respondWith(serve(files, pathname.slice(SERVED_FILES.length)));
  });
}

async function serve(files: FileStore, path: string): Promise<Response> {
  try {
    const file = await files.read(tidyPath(decodeURIComponent(path)));
    return new Response(file, { headers: { 'Content-Type': file.type || 'application/octet-stream' } });
  } catch {
    return new Response('No such file', { status: 404 });
  }
}

const PATIENCE_MS = 3000;

/** Resolves when the page can show the phone's files, or when it has to start without. */
export async function startFileServer(): Promise<void> {
  const server = navigator.serviceWorker;
  if (!server) return;
  const controlled = new Promise((resolve) => server.addEventListener('controllerchange', resolve, { once: true }));
  try {
    const { active } = await server.register('cordova.js');
    if (server.controller) return;
    active?.postMessage('claim'); // a forced reload leaves the page without its server
    await Promise.race([controlled, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]);
  } catch (error) {
    console.warn('The simulated phone cannot show its files in this page', error);
  }
}
