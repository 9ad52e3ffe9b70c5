/*
 * Orders failures from a server with `server.fail` and checks what the client receives, whether an
 * incident was really created, and what `server.requests` recorded. `beforeEach` makes a server
 * and a logged-in client for each test, so a failure without `times` ends with its test. Most of
 * the checks report an incident, because that work can be counted afterwards.
 */
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Failure } from 'server/http/Failures';
import { TestClient } from 'server/TestClient';

const incident = { zoneId: 11, occurrenceTypeId: 601 };

describe('failures on command', () => {
  let server: DevServer;
  let phone: TestClient;
  let before: number;

  const report = (signal?: AbortSignal) => phone.raw('POST', 'incidents', incident, signal);
  // Counts from `before`, so incidents the server starts with don't matter. `before` stays put
  // during a test: the number is a running total, not that of the last report.
  const reported = () => server.company.incidents.length - before;

  beforeEach(async () => {
    server = await createServer();
    phone = await (await TestClient.start(server)).logIn('guard');
    before = server.company.incidents.length;
  });
  afterEach(() => server.close());

  it.each<[Failure, object]>([
    [{ kind: 'maintenance' }, { error: { msg: 'UNDER_MAINTENANCE' } }],
    [{ kind: 'internalError' }, { error: { msg: 'INTERNAL_ERROR' } }],
    [{ kind: 'expiredSession' }, { status: 300, error: { msg: 'SESSION_EXPIRED' } }],
    [{ kind: 'refusal', code: 'DUPLICATE', additional: 7 }, { error: { msg: 'DUPLICATE', additional: 7 } }],
  ])('answer in the envelope without doing the work: $kind', async (failure, envelope) => {
    // With `times: 1` the first report brings the counter to 0 and removes the failure, so the
    // second one reaches the route.
    server.fail({ ...failure, times: 1 });
    const response = await report();
    expect(response.status).toBe(200);
    expect(await response.json()).toMatchObject(envelope);
    expect(reported()).toBe(0);
    // The entry is written before the failure strikes and gets its status only from finished work,
    // hence null. `error` holds the kind, such as `internalError`, not the message in the
    // envelope.
    expect(server.requests.at(-1)).toMatchObject({ route: 'incidents', status: null, error: failure.kind });

    expect(await (await report()).json()).toMatchObject({ status: 100 });
    expect(reported()).toBe(1);
  });

  it.each<[Failure, number, string | RegExp]>([
    [{ kind: 'status', status: 503 }, 503, ''],
    [{ kind: 'status', status: 500, body: 'Bad day' }, 500, 'Bad day'],
    [{ kind: 'html' }, 200, /<!doctype html>/],
    [{ kind: 'empty' }, 200, ''],
  ])('answer as no server of ours would: %o', async (failure, status, text) => {
    server.fail(failure);
    const response = await report();
    expect(response.status).toBe(status);
    expect(await response.text()).toEqual(typeof text === 'string' ? text : expect.stringMatching(text));
    expect(reported()).toBe(0);
  });

  it('close the connection before the work, or after it', async () => {
    // On a connection that is used again a browser would repeat the request on its own.
    expect((await phone.send('GET', 'user')).headers.get('Connection')).toBe('close');

    // The total tells the two kinds apart: it is still 0 after `disconnect`, and 1 after
    // `lostAnswer`, whose work was done although the client sees the same broken connection.
    server.fail({ kind: 'disconnect', times: 1 });
    await expect(report()).rejects.toThrow();
    expect(reported()).toBe(0);

    server.fail({ kind: 'lostAnswer', times: 1 });
    await expect(report()).rejects.toThrow();
    expect(reported()).toBe(1);
    expect(server.requests.at(-1)).toMatchObject({ status: 100, error: 'lostAnswer' });
  });

  it('leave the phone without an answer, or let it wait for one', async () => {
    server.fail({ kind: 'silence', times: 1 });
    const patience = new AbortController();
    const unanswered = report(patience.signal);
    // Aborting before the request has met its failure would prove nothing, so the test first waits
    // for the entry to name it.
    await vi.waitFor(() => expect(server.requests.at(-1)).toMatchObject({ error: 'silence' }), { timeout: 60_000 });
    setTimeout(() => patience.abort(), 200);
    // The message matters: a connection closed by the server would also reject, but not because of
    // the abort.
    await expect(unanswered).rejects.toThrow('abort');
    expect(reported()).toBe(0);

    server.fail({ kind: 'delay', ms: 200, times: 1 });
    const start = performance.now();
    await report();
    // Leaves 10 ms of slack, as timers and `performance.now()` need not agree to the millisecond.
    expect(performance.now() - start).toBeGreaterThan(190);
    expect(reported()).toBe(1);
  });

  it('meet only the named route, the named method, and not the first ones if told so', async () => {
    const answers: string[] = [];
    const send = async (method: string, route: string, body?: object) => {
      const { error } = await phone.send(method, route, body);
      answers.push(error.msg ?? 'done');
    };
    // The GET has the wrong method and leaves `skip` alone. The first POST takes `skip` from 1 to
    // 0 and passes, the next two take `times` from 2 to 0, and the fourth finds the failure gone.
    server.fail({ kind: 'maintenance', route: 'memo/*/comments', method: 'POST', skip: 1, times: 2 });
    await send('GET', 'memo/701/comments');
    for (let i = 0; i < 4; i++) await send('POST', 'memo/701/comments', { message: `Nummer ${i}` });
    await send('POST', 'incidents', incident);
    expect(answers).toEqual(['done', 'done', 'UNDER_MAINTENANCE', 'UNDER_MAINTENANCE', 'done', 'done']);
  });

  it('last until they are ended', async () => {
    // Both failures match, but the one added first meets the request and the second isn't counted.
    // `end` removes only its own, which lets the second one through.
    const end = server.fail({ kind: 'maintenance' });
    server.fail({ kind: 'internalError' });
    const answer = async () => (await phone.send('GET', 'auth/check')).error.msg;
    expect([await answer(), await answer()]).toEqual(['UNDER_MAINTENANCE', 'UNDER_MAINTENANCE']);
    end();
    expect(await answer()).toBe('INTERNAL_ERROR');
    server.recover();
    expect(await answer()).toBeNull();
  });

  it('can be asked for by pages, which also see and clear the list of requests', async () => {
    const address = (route: string) => phone.address.concat(route);
    const order = (failure: object) =>
      fetch(address('/dev/fail'), {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(failure),
      });
    expect((await order({ kind: 'earthquake' })).status).toBe(400);
    // A delay needs its `ms`, so the kind alone is not enough.
    expect((await order({ kind: 'delay' })).status).toBe(400);
    expect((await order({ kind: 'maintenance', route: 'user' })).status).toBe(200);
    expect(await phone.send('GET', 'user')).toMatchObject({ error: { msg: 'UNDER_MAINTENANCE' } });
    await fetch(address('/dev/fail'), { method: 'DELETE' });
    expect(await phone.send('GET', 'user')).toMatchObject({ status: 100 });

    const listed: unknown = await (await fetch(address('/dev/requests'))).json();
    // Arrays must match in length too, so this also shows that calls to `/dev` are not listed. The
    // login comes first, then the failed and the successful request for `user`.
    expect(listed).toMatchObject([{ route: 'auth/app' }, { route: 'user' }, { route: 'user', user: 'guard' }]);
    await fetch(address('/dev/requests'), { method: 'DELETE' });
    expect(server.requests).toEqual([]);
  });
});
