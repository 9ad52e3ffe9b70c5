/*
 * Serves a public HTML page whose text depends on whether a maintenance failure is in force.
 */
import type { FastifyInstance } from 'fastify';
import type { DevServer } from 'server/DevServer';

/** The maker's public page, to which the app leads during maintenance. */
export function statusPage(app: FastifyInstance, server: DevServer): void {
  app.get('/status', (_request, reply) => {
    // `has` only looks and uses nothing up. A failure limited to one route, or still skipping
    // requests, counts too.
    const state = server.failures.has('maintenance') ? 'Wartungsarbeiten' : 'Alle Dienste laufen';
    return reply.type('text/html; charset=utf-8').send(pageOf(state));
  });
}

const pageOf = (state: string) => `<!doctype html>
<html lang="de"><head><title>Quillmaren Status</title><meta name="viewport" content="width=device-width"></head>
<body><h1>Quillmaren Status</h1><p>${state}</p></body></html>`;
