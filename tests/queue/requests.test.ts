// @vitest-environment jsdom
import '@angular/compiler';
import type { ProviderToken } from '@angular/core';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Fault } from 'server/http/Failures';
import { Config } from 'core/utils/config/Config';
import { Hook } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import { Http } from 'core/utils/http/Http';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import type { RequestConfig } from 'core/utils/http/RequestConfig';
import { useInjector } from 'core/utils/service';
import { SessionLoaderStorage } from 'core/utils/storage/session/SessionLoaderStorage';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { DEBUG_HTTP, type DebugHTTP, type MockedRequest } from 'core/utils/tokens/DEBUG_HTTP';
import { incident } from 'tests/queue/TestApp';
import { TestPhone } from 'tests/queue/TestPhone';

/**
 * Replaced before each test, so neither recorded requests nor a login are carried from one test to
 * the next. They are set in this order because the phone needs the address that `listen()` gives,
 * and `http` comes out of the injector of that phone's app.
 */
let server: DevServer;
let phone: TestPhone;
let http: Http;

const url = (route: string) => phone.app.url(route);
const token = () => phone.app.injector.get(TokenSessionStorage).getToken();
const on = (hook: string, handler: (argument: never) => unknown) =>
  phone.app.injector.get(HookService).register(hook, handler);
/**
 * Turns the expected rejection into a value that a test can look into. Both handlers go to one
 * `then`, so the error for an unexpected success isn't caught by the second one: it fails the test
 * instead of passing for a reject.
 */
const failure = (request: Promise<unknown>): Promise<HTTPReject> =>
  request.then(
    () => Promise.reject(new Error('It was a success')),
    (reject: HTTPReject) => reject,
  );
/**
 * Counts from the creation of the server, so the login in `beforeEach` is in it. It asks for
 * `user` once, and a test's own first request there makes 2.
 */
const tries = (route: string) => server.requests.filter((request) => request.route === route).length;
/**
 * The order matters: `filter` keeps it, so the table below has to list its flags in the same
 * order, as in `connectionFailed` before `timedOut`.
 */
const FLAGS = [
  'connectionFailed',
  'internalError',
  'interrupted',
  'maintenance',
  'sessionExpired',
  'timedOut',
  'urlNotFound',
] as const;

beforeEach(async () => {
  server = await createServer();
  phone = new TestPhone(`${await server.listen()}/api/`);
  await phone.app.logIn('guard');
  http = phone.app.injector.get(Http);
});

afterEach(async () => {
  phone.close();
  await server.close();
});

describe('a request', () => {
  // Each row gives the fault, the complete list of flags that it sets, and the `stack`. The text
  // INTERNAL_ERROR gives a flag and a stack when it comes by the `internalError` fault, but
  // neither when it stands in the body of a reply with status 500.
  it.each<[Fault, (typeof FLAGS)[number][], string | undefined]>([
    [{ kind: 'disconnect' }, ['connectionFailed'], undefined],
    [{ kind: 'silence' }, ['connectionFailed', 'timedOut'], undefined],
    [{ kind: 'status', status: 503 }, ['connectionFailed'], undefined],
    [{ kind: 'status', status: 404 }, ['urlNotFound'], undefined],
    [{ kind: 'status', status: 500, body: { error: { code: 1, msg: 'INTERNAL_ERROR' } } }, [], undefined],
    [{ kind: 'empty' }, ['interrupted'], undefined],
    [{ kind: 'maintenance' }, ['maintenance'], 'UNDER_MAINTENANCE'],
    [{ kind: 'internalError' }, ['internalError'], 'INTERNAL_ERROR'],
    [{ kind: 'expiredSession' }, ['sessionExpired'], 'SESSION_EXPIRED'],
    [{ kind: 'refusal', code: 'NOT_ALLOWED' }, [], 'NOT_ALLOWED'],
  ])('that meets %o is rejected with %o', async (fault, flags, stack) => {
    server.fail({ ...fault, route: 'user' });
    const reject = await failure(http.get(url('user')));
    expect(reject).toBeInstanceOf(HTTPReject);
    // Compares the whole list, so a flag that is set without being expected fails the row just as
    // a missing one does.
    expect(FLAGS.filter((flag) => reject[flag])).toEqual(flags);
    expect(reject.stack).toBe(stack);
  });

  it.each<[string, Fault]>([
    ['a hotel’s web page', { kind: 'html' }],
    ['a gateway', { kind: 'status', status: 200, body: { message: 'no route', status: 'error' } }],
    ['an empty reply', { kind: 'empty' }],
  ])('that meets %s is no sign of life of the server', async (_whom, fault) => {
    const heard: string[] = [];
    // All three hooks write into one list, so the check at the end also proves that neither
    // RESPONSE nor API_ERROR was heard, though the status was 200.
    for (const hook of [Hook.RESPONSE, Hook.API_ERROR, Hook.REQUEST_REJECTED]) on(hook, () => heard.push(hook));
    server.fail({ ...fault, times: 1 });
    const reject = await failure(http.put(url('notifications/app'), {}, { isNotificationPing: true }));
    expect(reject).toMatchObject({ interrupted: true, status: 200 });
    // The empty reply is the one of the three that doesn't count as a failed connection. `!!`
    // makes a flag that was never set comparable with false.
    expect(!!reject.connectionFailed).toBe(fault.kind !== 'empty');
    expect(heard).toEqual([Hook.REQUEST_REJECTED]);
  });

  it('is announced with what goes out and what comes back, and no handler can spoil it', async () => {
    const heard: string[] = [];
    const data = incident('one');
    // Runs for both requests below and gives the two 'own'. The 'number' comes from RESPONSE,
    // which is heard for the post alone.
    on(Hook.RAW_REQUEST, ({ headers }: RequestConfig) => heard.push(headers['Authorization'] === token() ? 'own' : ''));
    // Throws during both requests. They must go out all the same, and the handlers of the other
    // hooks must still be called.
    on(Hook.REQUEST, () => {
      throw new Error('A fault in a feature');
    });
    on(Hook.RESPONSE, ({ request }: HTTPResponse) => heard.push(typeof request?.data?.timeOffset));
    await http.delete(url('auth/check')).catch(() => undefined);
    await http.post(url('incidents'), data);
    expect(heard).toEqual(['own', 'own', 'number']);
    // The delete was called without data, yet its body carries the `timeOffset`. It is the last
    // but one request, since the post came after it.
    expect(server.requests.at(-2)?.body).toEqual({ timeOffset: expect.any(Number) as number });
    // The post has a `timeOffset` too, but the caller's object must stay as it was: it is compared
    // with a fresh one of the same content.
    expect(data).toEqual(incident('one'));
  });

  it('is tried again with more patience, but not when the server refuses it', async () => {
    // One timeout for each try. The server keeps silent twice, so the tries give up after 50 and
    // 60 ms; the third has a minute, which leaves ample time for a real answer.
    Object.assign(phone.app.injector.get(Config).stage, { httpTieredTimeout: [50, 60, 60_000] });
    const patience: unknown[] = [];
    on(Hook.RAW_REQUEST, ({ timeoutTime }: RequestConfig) => patience.push(timeoutTime));
    server.fail({ kind: 'silence', route: 'user', times: 2 });
    const options = { attempts: 3 };
    await http.get(url('user'), options);
    expect(patience).toEqual([50, 60, 60_000]);
    // The same object serves for the next request, so the tries must not be counted down in it.
    expect(options).toEqual({ attempts: 3 });

    server.fail({ kind: 'refusal', code: 'NOT_ALLOWED', route: 'user' });
    expect((await failure(http.get(url('user'), options))).stack).toBe('NOT_ALLOWED');
    // Three from the request before and one from this: a refusal is an answer, so the two tries
    // left aren't used.
    expect(patience).toHaveLength(4);
  });

  it('that gets through at its second try tells when it happened', async () => {
    server.fail({ kind: 'disconnect', route: 'incidents', times: 1 });
    await http.post(url('incidents'), incident('one'), { attempts: 2 });
    // The last request is the second try. Its `eventTime` still points to before the pause, while
    // `time` is that of the try itself.
    const { time, eventTime } = server.requests.at(-1)!;
    expect(Date.parse(time) - Date.parse(eventTime)).toBeGreaterThanOrEqual(500); // the pause between the tries
  });

  it('ends at once, and for good, when its caller cancels it', async () => {
    server.fail({ kind: 'silence', route: 'user' });
    // The executor of a Promise runs at once, so `cancel` is already the real `resolve` when the
    // request starts. The first value only satisfies the compiler.
    let cancel = (): void => undefined;
    const canceller = new Promise<void>((resolve) => (cancel = resolve));
    const request = failure(http.get(url('user'), { canceller, attempts: 3 }));
    await vi.waitFor(() => expect(tries('user')).toBe(2)); // one of the login
    cancel();
    expect((await request).options?.canceled).toBe(true);
    // Still the login's request and the one cancelled, though two more tries were allowed.
    expect(tries('user')).toBe(2);
  });

  it('with a value missing in its address never leaves the phone', async () => {
    // The three ways in which a missing value shows in an address: as the word null, as a
    // placeholder nobody filled in, and as the word undefined. The caller gets empty data, not a
    // rejection.
    for (const route of ['tour/null/zone', 'zone/{zoneId}/x', 'tour/undefined/zone']) {
      expect(await http.get(url(route))).toEqual({ data: {} });
    }
    // The last thing the server has seen is still the request of the login.
    expect(server.requests.at(-1)?.route).toBe('user');
  });

  it('is answered by a developer as long as he wants', async () => {
    phone.app.injector.get(Config).stage.debug = true;
    const mock: MockedRequest = { reject: { status: -1 }, calls: [] };
    // `pop` hands out the mock once and then undefined. So the first try fails by the mock, and
    // the second goes to the real server.
    const table: DebugHTTP = { mocks: [mock], getMock: () => table.mocks.pop() };
    const { injector } = phone.app;
    // Replaces this one token and leaves the rest to the app's injector.
    const get = <T>(token: ProviderToken<T>) => (token === DEBUG_HTTP ? (table as T) : injector.get(token, null));
    useInjector({ get });
    expect((await http.get<{ id: number }>(url('user'), { attempts: 3 })).data.result.id).toBe(phone.app.user?.id);
    expect(mock.calls).toMatchObject([{ response: { connectionFailed: true } }]);
    expect(tries('user')).toBe(2); // one of the login
  });

  it('that tells of a sign of life waits while an alarm is up', async () => {
    phone.app.execute(Hook.SUSPEND_PING_NOTIFICATIONS);
    expect(await http.put(url('device/status'), {}, { isNotificationPing: true })).toEqual({ suspended: true });
    phone.app.execute(Hook.RESUME_PING_NOTIFICATIONS);
    // Whether the server likes this request is of no matter; the count below only asks whether it
    // arrived. The one held back before must not be in it.
    await http.put(url('device/status'), {}, { isNotificationPing: true }).catch(() => undefined);
    expect(tries('device/status')).toBe(1);
  });
});

describe('the token', () => {
  it('goes to the own server only, and is taken only from there', async () => {
    const other = await createServer();
    const address = await other.listen();
    // Set to renew tokens like the own server in the next test, so that the unchanged token below
    // says something.
    other.renewTokens();
    const seen: unknown[] = [];
    on(Hook.RAW_REQUEST, ({ headers }: RequestConfig) => seen.push(headers['Authorization']));
    const own = token();
    await http.post(`${address}/api/auth/app`, { username: 'nowak', password: 'nowak' });
    expect(seen).toEqual([undefined]);
    expect(token()).toBe(own);
    await other.close();
  });

  it('is renewed by replies to the user, not to what the app does by itself', async () => {
    const old = token();
    server.renewTokens();
    await http.get(url('user'), { isAutomated: true });
    expect(token()).toBe(old);
    // The same step as before the first request, so `isAutomated` is the only difference between
    // the two.
    server.renewTokens();
    await http.get(url('user'));
    expect(token()).not.toBe(old);
  });

  it('of an earlier login neither comes back nor ends the new one', async () => {
    server.renewTokens();
    // Holds back one reply only. The login of the second guard asks for `user` too, and must not
    // be delayed.
    server.fail({ kind: 'delay', ms: 100, route: 'user', times: 1 });
    const late = http.get(url('user'));
    // The request has to be with the server before the logout, or it wouldn't belong to the
    // earlier login.
    await vi.waitFor(() => expect(tries('user')).toBe(2));
    phone.app.logOut();
    await phone.app.logIn('nowak');
    const current = token();
    await late;
    expect(token()).toBe(current);
    expect(phone.app.user?.username).toBe('nowak');
  });

  it('that has expired leads to the login screen, once', async () => {
    server.expireTokens();
    // Two requests fail together, but `told` must hold a single SESSION_LOGOUT at the end.
    await Promise.all([failure(http.get(url('user'))), failure(http.get(url('user')))]);
    expect(token()).toBeUndefined();
    expect(phone.app.user).toBeNull();
    expect(new SessionLoaderStorage().hasLeftover()).toBe(true); // no later start comes back to it
    await vi.waitFor(() => expect(phone.told).toEqual(['SESSION_LOGOUT']));
  });
});
