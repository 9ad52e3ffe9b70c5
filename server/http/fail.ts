/*
 * Turns a failure on command into what the phone gets. Some kinds bypass the envelope with a raw
 * reply, a closed connection or nothing at all; the others return a refusal, which goes out with
 * HTTP 200.
 */
import type { FastifyReply } from 'fastify';
import { refused } from 'server/http/Envelope';
import type { Fault } from 'server/http/Failures';
import { Refusal } from 'server/http/Refusal';

const HOTEL_PAGE = `<!doctype html>
<html><head><title>Hotel Fuldablick</title></head>
<body><h1>Willkommen im Gäste-WLAN</h1><form><input name="room"><button>Verbinden</button></form></body></html>`;

/** Answers as the failure on command wants it, or not at all. */
export function fail(fault: Exclude<Fault, { kind: 'delay' }>, reply: FastifyReply): unknown {
  switch (fault.kind) {
    case 'silence':
      // Never settles, so the handler stays pending and nothing is sent.
      return new Promise(() => undefined);
    case 'disconnect':
    case 'lostAnswer':
      // Tells Fastify to leave the reply alone, as its socket is destroyed next.
      reply.hijack();
      return reply.raw.destroy();
    case 'status':
      return reply.code(fault.status).send(fault.body ?? '');
    case 'html':
      return reply.type('text/html; charset=utf-8').send(HOTEL_PAGE);
    case 'empty':
      return reply.send('');
    case 'maintenance':
      return refused(new Refusal('UNDER_MAINTENANCE'));
    case 'internalError':
      return refused(new Refusal('INTERNAL_ERROR'));
    case 'expiredSession':
      return refused(new Refusal('SESSION_EXPIRED'));
    case 'refusal':
      return refused(new Refusal(fault.code, fault.additional));
  }
}
