/*
 * Makes the controls of the development server reachable over HTTP under `/dev`. Some routes show
 * or clear what the server has recorded, others order failures, move the clock or send events.
 * Where a route takes a body, Fastify checks it against a schema from the end of the file before
 * the handler runs, so the handlers pass values on unchecked. They keep no state of their own: all
 * of it lies in `server`, and a change made here also shows to code that uses the object directly.
 */
import { setImmediate } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';
import type { DevServer } from 'server/DevServer';
import type { Failure } from 'server/http/Failures';

/** For pages and people, what tests do with the members of `DevServer`. */
export function devPages(app: FastifyInstance, server: DevServer): void {
  app.get('/dev/requests', () => server.requests);
  app.get('/dev/alarms', () => {
    // The check runs first, so that the list already holds the alarms it raises.
    server.timeAlarms.checkAll();
    return server.company.alarms;
  });
  app.get('/dev/console', () => server.remoteConsole.lines);
  app.post<{ Body: { phone: string; command: string } }>(
    '/dev/commands',
    { schema: { body: commandSchema } },
    ({ body }) => server.remoteConsole.order(body.phone, body.command),
  );
  app.delete('/dev/requests', () => {
    // Empties the array in place, so that everyone who holds a reference to it sees the change.
    server.requests.length = 0;
    return { requests: 0 };
  });
  app.post<{ Body: Failure }>('/dev/fail', { schema: { body: failureSchema } }, ({ body }) => {
    server.fail(body);
    return body;
  });
  app.delete('/dev/fail', () => {
    server.recover();
    return { failures: 0 };
  });
  // The clock of a page takes the server's along. Without a time the server's goes on by itself.
  app.post<{ Body: { time?: number } }>('/dev/clock', { schema: { body: clockSchema } }, async ({ body }) => {
    const { clock } = server;
    // Compares with `undefined` because 0 is a valid time and must not set the clock going.
    if (body.time === undefined) clock.go();
    else clock.moveTo(body.time);
    await setImmediate(); // whoever has waited for this moment gets his answer first
    // JSON knows no infinity.
    return { time: clock.time, next: Math.min(clock.next, Number.MAX_SAFE_INTEGER), held: [...clock.held] };
  });
  app.post<{ Body: { event: string; data?: unknown; user?: string } }>(
    '/dev/events',
    { schema: { body: eventSchema } },
    ({ body }) => server.raiseEvent(body.event, body.data, body.user),
  );
  // Fastify sends no answer when a plain handler returns `undefined`; the empty object keeps the
  // caller from waiting.
  app.post<{ Body: { subject: string; user?: string } }>(
    '/dev/pushes',
    { schema: { body: pushSchema } },
    ({ body }) => server.push(body.subject, body.user) ?? {},
  );
}

/**
 * With Fastify's default settings, `additionalProperties: false` drops unknown properties silently
 * instead of refusing the request.
 */
const clockSchema = {
  type: 'object',
  additionalProperties: false,
  properties: { time: { type: 'number' } },
};

const commandSchema = {
  type: 'object',
  required: ['phone', 'command'],
  additionalProperties: false,
  properties: { phone: { type: 'string' }, command: { type: 'string' } },
};

const eventSchema = {
  type: 'object',
  required: ['event'],
  additionalProperties: false,
  properties: { event: { type: 'string' }, data: {}, user: { type: 'string' } },
};

const pushSchema = {
  type: 'object',
  required: ['subject'],
  additionalProperties: false,
  properties: { subject: { type: 'string' }, user: { type: 'string' } },
};

/**
 * The conditions in `allOf` tie a kind to the value it needs: `delay` alone is refused, `delay`
 * with `ms: 500` passes.
 */
const failureSchema = {
  type: 'object',
  required: ['kind'],
  additionalProperties: false,
  properties: {
    kind: {
      enum: [
        'silence',
        'disconnect',
        'lostAnswer',
        'delay',
        'status',
        'html',
        'empty',
        'maintenance',
        'internalError',
        'expiredSession',
        'refusal',
      ],
    },
    times: { type: 'integer', minimum: 1 },
    skip: { type: 'integer', minimum: 0 },
    route: { type: 'string' },
    method: { enum: ['GET', 'POST', 'PUT', 'DELETE'] },
    ms: { type: 'integer', minimum: 0 },
    status: { type: 'integer', minimum: 200, maximum: 599 },
    body: {},
    code: { type: 'string' },
    additional: {},
  },
  allOf: [
    { if: { properties: { kind: { const: 'delay' } } }, then: { required: ['ms'] } },
    { if: { properties: { kind: { const: 'status' } } }, then: { required: ['status'] } },
    { if: { properties: { kind: { const: 'refusal' } } }, then: { required: ['code'] } },
  ],
};
