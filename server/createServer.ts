import { resolve } from 'node:path';
import fastifyStatic from '@fastify/static';
import fastify from 'fastify';
import { DevServer } from 'server/DevServer';
import { devPages } from 'server/devPages';
import { api } from 'server/http/api';
import { MovableClock } from 'server/MovableClock';
import { fileStorage } from 'server/http/fileStorage';
import { statusPage } from 'server/http/statusPage';
import { Releases } from 'server/updates/Releases';
import { updateServer } from 'server/updates/updateServer';

interface ServerOptions {
  /** Folder of the built app; without it the server has only its API. */
  www?: string;
  /** The server's clock; in a test without a browser the one of the phone. */
  clock?: MovableClock;
}

/** A development server with a fresh demo company. It runs after `listen`. */
export async function createServer({ www, clock = new MovableClock() }: ServerOptions = {}): Promise<DevServer> {
  const app = fastify({
    forceCloseConnections: true,
    // A browser silently repeats a request when a connection that was used before closes without an answer. On a new
    // connection it reports the failure, so that one failure on command is one failure.
    maxRequestsPerSocket: 1,
    routerOptions: { ignoreDuplicateSlashes: true, ignoreTrailingSlash: true },
  });
  const server = new DevServer(app, clock, new Releases(www ?? ''));

  await app.register(api, { prefix: '/api', server });
  fileStorage(app, server);
  statusPage(app, server);
  devPages(app, server);
  if (www) {
    // A browser asks each time whether a file is still the same: after a build it is not.
    const setHeaders = (reply: { setHeader(name: string, value: string): unknown }) =>
      reply.setHeader('Cache-Control', 'no-cache');
    updateServer(app, server.releases);
    await app.register(fastifyStatic, { root: resolve(www), cacheControl: false, setHeaders });
  }
  return server;
}
