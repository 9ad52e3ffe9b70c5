/*
 * Checks what the request logger puts into the log file for different kinds of calls. A fake `Log`
 * collects the lines, and `call` sends a request and its reply through the real hooks, so the
 * registration in `startRequestLogger` is tested as well. Each test starts with an empty list and
 * a fresh injector.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPReqOptions, RequestOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Log } from 'core/utils/log/Log';
import { startRequestLogger } from 'core/utils/log/RequestLogger';

describe('RequestLogger', () => {
  let lines: string[];
  let hooks: HookService;
  // Marks appear as "poll=ab" and full lines as text, space and JSON, which is the form the
  // expectations below compare with.
  const file = {
    quiet: (text: string, data?: unknown) => lines.push(`${text} ${JSON.stringify(data)}`),
    bulk: (marker: string, text: string) => lines.push(`${marker}=${text}`),
  };

  beforeEach(() => {
    lines = [];
    TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: { warn: vi.fn(), file } }] });
    hooks = TestBed.inject(HookService);
    startRequestLogger();
  });

  function call(
    options: RequestOptions,
    reply: object = {},
    Kind = HTTPResponse as new (fields: object) => object,
  ): void {
    // The id starts with "ab", hence the "ab" in the expected marks; options given by a test win
    // over it.
    const own = new HTTPReqOptions({ $reqId: 'abcdefgh', ...options });
    const request = new HTTPRequest({ url: 'https://x/api/tours', method: 'POST', options: own, data: { a: 1 } });
    hooks.execute('REQUEST', request);
    // The null result makes the reply to a poll an empty one, so it is only marked.
    hooks.execute('RESPONSE', new Kind({ options: own, request, data: { status: 100, result: null }, ...reply }));
  }

  it.each([
    { what: 'a poll', options: { isPoll: true, isAutomated: true }, expected: ['poll=ab', 'poll=ab+'] },
    { what: 'a sign of life', options: { isNotification: true }, expected: ['activity=ab', 'activity=ab+'] },
    { what: 'what the app does by itself', options: { isAutomated: true }, expected: [] },
    { what: 'a feedback', options: { isFeedback: true }, expected: [] },
  ])('writes for $what only $expected', ({ options, expected }) => {
    call(options);
    expect(lines).toEqual(expected);
  });

  it('writes requests and replies, ten in a while', () => {
    // All 15 calls fall into one window of the cool-down, so the last five leave no "Req" line.
    for (let count = 0; count < 15; count++) call({});
    expect(lines.filter((line) => line.startsWith('Req'))).toHaveLength(10);
    expect(lines[0]).toBe('Req {"$r":"abcdefgh","url":"https://x/api/tours","data":{"a":1}}');
    expect(lines[1]).toMatch(/^Resp /);
  });

  it('marks rejections and a clock that is off', () => {
    // Gives a function because the logger calls `headers` with the name of the header.
    const at = (minutes: number) => () => new Date(Date.now() + minutes * 60_000).toUTCString();
    call({}, { headers: at(1) });
    expect(lines.join()).not.toContain('ServerTime');
    call({}, { headers: at(-3) }, HTTPReject);
    // Two spaces: one ends the logger's text, the other comes from the fake. The clock line stands
    // before the line of the reply that revealed it.
    expect(lines.at(-2)).toMatch(/^ServerTime: {2}"\d{4}-/);
    expect(lines.at(-1)).toMatch(/^Rej /);
  });
});
