/*
 * Puts the routes behind one path: a hook sets the headers, the body is read into a `Call`, and
 * `answerCall` logs it, lets a failure on command strike, runs the route and wraps its result.
 * Errors of a route become envelopes in `work`; those from before it, such as a body that can't be
 * parsed, reach the error handler and leave no entry in `server.requests`. The order inside
 * `answerCall` decides what tests can observe.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { DevServer } from 'server/DevServer';
import { Call } from 'server/http/Call';
import { refused, success, type Envelope } from 'server/http/Envelope';
import { fail } from 'server/http/fail';
import { acceptBodies, readBody } from 'server/http/readBody';
import { Refusal } from 'server/http/Refusal';
import { requestEntry } from 'server/http/RequestEntry';
import type { Route } from 'server/http/Route';
import { routes } from 'server/routes/routes';

const unknownRoute = (): never => {
  throw new Refusal('REQUESTED_NOT_FOUND');
};

/** The REST API: every answer in its envelope, every refusal with HTTP 200. */
export async function api(app: FastifyInstance, { server }: { server: DevServer }): Promise<void> {
  await acceptBodies(app);

  app.addHook('onRequest', async (request, reply) => {
    // Only a phone whose clock is moved on by a test tells its time.
    const phoneTime = Number(request.headers['phone-time']);
    // A missing header gives NaN, which leaves the clock alone. This comes before the `Date`
    // header below, so that it shows the moved time.
    if (phoneTime) server.clock.moveTo(phoneTime);
    // The app on a phone comes from another origin, and reads these headers.
    reply.header('Access-Control-Allow-Origin', '*');
    reply.header('Access-Control-Expose-Headers', 'Authorization, Content-Length, Date');
    reply.header('Date', new Date(server.now()).toUTCString());
    if (request.method !== 'OPTIONS') return;
    reply.header('Access-Control-Allow-Headers', 'Authorization, Content-Type');
    reply.header('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE');
    // Answering here ends a preflight, which would otherwise fall to the catch-all route and be
    // logged as a request.
    await reply.code(204).send();
  });

  app.setErrorHandler((error, request, reply) => {
    if (request.raw.socket.destroyed) return; // the phone hung up in the middle of its request
    return reply.code(200).send(envelopeOf(error));
  });

  for (const route of routes) {
    app.route({
      method: route.method,
      url: `/${route.path}`,
      handler: (request, reply) => answer(server, route, request, reply),
    });
  }
  // Open, so that an unknown address is answered with REQUESTED_NOT_FOUND even when nobody is
  // logged in, instead of SESSION_EXPIRED.
  const rest = { path: '*', open: true, handle: unknownRoute };
  app.all('/*', (request, reply) => answer(server, rest, request, reply));
}

async function answer(
  server: DevServer,
  route: Omit<Route, 'method'>,
  request: FastifyRequest,
  reply: FastifyReply,
): Promise<unknown> {
  // Reads the whole body first, so a request is not held while its upload is still arriving.
  const call = await callOf(server, request, reply);
  const release = hold(server, request, reply);
  try {
    return await answerCall(server, route, call, reply);
  } finally {
    release();
  }
}

/** From now on the request only waits for the clock, or its answer is on its way. */
function hold({ clock }: DevServer, { headers }: FastifyRequest, { raw }: FastifyReply): () => void {
  const name = headers['phone-request'] as string | undefined;
  if (!name) return () => undefined;
  const release = () => void clock.held.delete(name);
  clock.held.add(name);
  // A silenced request never settles, so the `finally` in `answer` isn't reached; only the closing
  // connection releases it.
  raw.once('close', release);
  return release;
}

async function answerCall(
  server: DevServer,
  route: Omit<Route, 'method'>,
  call: Call,
  reply: FastifyReply,
): Promise<unknown> {
  // Made before the work, so a login is logged with the user from before it, usually null.
  const entry = requestEntry(call);
  server.requests.push(entry);

  // Asked once per request, since `take` uses up `skip` and `times`.
  const failure = server.failures.take(call.method, call.route);
  if (failure) entry.error = failure.kind;
  if (failure && failure.kind !== 'delay' && failure.kind !== 'lostAnswer') return fail(failure, reply);

  const envelope = await work(route, call);
  entry.status = envelope.status;
  // Keeps the kind of a failure on command if there is one, even when the route refused as well.
  entry.error ??= envelope.error.msg ?? undefined;
  // Leaves before the token is renewed: `renewed` clears `renewalDue`, and the new token would be
  // lost with the answer.
  if (failure?.kind === 'lostAnswer') return fail(failure, reply);
  if (failure?.kind === 'delay') await server.clock.wait(failure.ms, call.gone);

  // The token of a login goes first. Otherwise one is renewed when asked for, or when less than 6
  // of its 12 hours are left.
  const token = call.newToken ?? server.sessions.renewed(call.token);
  if (token) reply.header('Authorization', token);
  // A file comes as it is.
  if (envelope.result instanceof Buffer) return reply.type('application/octet-stream').send(envelope.result);
  return envelope;
}

async function callOf(server: DevServer, request: FastifyRequest, reply: FastifyReply): Promise<Call> {
  const gone = new AbortController();
  // Also fires after a complete answer, so an aborted `gone` alone doesn't mean that the phone
  // hung up early.
  reply.raw.once('close', () => gone.abort());
  const { body, files } = await readBody(request);
  // `/api/memo/701/comments?page=2` becomes the route `memo/701/comments`. The constructor refuses
  // a `timeOffset` that is no number, and that too goes to the error handler.
  return new Call(server, {
    method: request.method,
    route: new URL(request.url, 'http://server').pathname.replace(/^\/api\/+/, ''),
    params: request.params as Record<string, unknown>,
    query: request.query as Record<string, unknown>,
    body,
    files,
    authorization: request.headers.authorization,
    origin: `${request.protocol}://${request.host}`,
    gone: gone.signal,
  });
}

async function work(route: Omit<Route, 'method'>, call: Call): Promise<Envelope> {
  try {
    if (!route.open) checkRights(route, call);
    // The `await` has to stay inside the `try`, or a rejected promise would get past the `catch`.
    return success(await route.handle(call));
  } catch (error) {
    return envelopeOf(error);
  }
}

/**
 * Taking `user` out of the call is itself the login check: the getter throws SESSION_EXPIRED, even
 * for routes that name neither permission nor module.
 */
function checkRights({ permission, module }: Omit<Route, 'method'>, { user }: Call): void {
  const may = !permission || user.permissions.includes(permission);
  const has = !module || user.modules[module].activated;
  if (!may || !has) throw new Refusal('NOT_ALLOWED');
}

function envelopeOf(error: unknown): Envelope {
  if (error instanceof Refusal) return refused(error);
  console.error(error); // a fault of this server: whoever develops has to see it
  return refused(new Refusal('INTERNAL_ERROR'));
}
