/*
 * Checks what an upload sends, how each kind of answer is classified, how long silence is borne
 * and that one upload ends another. `FakeTransfer` stands in for the phone's plugin: it keeps the
 * callbacks it is given, and the test calls them later to play the server, the progress or a
 * failure. The tests on waiting use a fake clock and give the real one back at the end.
 */
import { TestBed } from '@angular/core/testing';
import { FileUploadService } from 'core/utils/files/FileUploadService';
import { HookService } from 'core/utils/HookService';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { OwnServer } from 'core/utils/http/OwnServer';
import { SessionExpiry } from 'core/utils/http/SessionExpiry';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

interface Options {
  fileName: string;
  params: Record<string, string>;
}

/** The phone's file transfer; the test plays the server. */
class FakeTransfer {
  /**
   * The transfer is created out of the test's reach, so the newest one registers itself here. A
   * second upload replaces it.
   */
  static latest: FakeTransfer;
  onprogress?: (report: { loaded: number; total: number }) => void;
  options!: Options;
  succeed!: (status: number, response: string) => void;
  fail!: (failure: object) => void;

  constructor() {
    FakeTransfer.latest = this;
  }

  upload(_path: string, _url: string, ok: (reply: object) => void, err: (failure: object) => void, options: Options) {
    this.options = options;
    // Wraps the answer as the plugin does, with the body still a text.
    this.succeed = (responseCode, response) => ok({ responseCode, response });
    this.fail = err;
  }

  abort(): void {
    // An abort comes back through the error callback with code 4, as any other failure does. The
    // test of two uploads in a row depends on it.
    this.fail({ code: 4 });
  }
}

const URL = 'https://api.example.com/incident/7/files';
/**
 * A refusal inside a successful HTTP answer: the tests send it with status 200, so only the body
 * tells that something went wrong.
 */
const envelope = (msg: string | null) => JSON.stringify({ status: 300, result: null, error: { code: 1, msg } });
const expiry = { handle: vi.fn() };

describe('FileUploadService', () => {
  let uploads: FileUploadService;

  beforeEach(() => {
    pickUpPhone('android', { FileTransfer: FakeTransfer });
    TestBed.configureTestingModule({
      providers: [
        { provide: OwnServer, useValue: { owns: (url: string) => url.startsWith('https://api.example.com') } },
        { provide: TokenSessionStorage, useValue: { getToken: () => 'secret' } },
        { provide: SessionExpiry, useValue: expiry },
      ],
    });
    uploads = TestBed.inject(FileUploadService);
  });

  afterEach(() => putPhoneAway());

  const upload = (url = URL, options = {}) =>
    uploads.uploadFile(url, { file: 'file:///data/1.jpg', amount: 2 }, options);

  it('sends the fields, the age and the token beside the file, and the token only to the own server', async () => {
    const payload = { file: 'file:///data/1.jpg', amount: 2, position: { latitude: 51.3 }, notes: undefined };
    const sent = uploads.uploadFile(URL, payload, { firstTryTimestamp: Date.now() - 5000, fileName: 'image.jpg' });
    // Read without awaiting anything: `uploadFile` must reach the plugin in the same turn in which
    // it is called.
    const { fileName, params } = FakeTransfer.latest.options;
    expect(fileName).toBe('image.jpg');
    const { timeOffset, ...fields } = params;
    // Phones take only texts.
    expect(fields).toEqual({ file: payload.file, amount: '2', position: '{"latitude":51.3}', token: 'secret' });
    // Not an exact number, because the clock runs on between the timestamp and the sending.
    expect(Number(timeOffset)).toBeGreaterThanOrEqual(5000);
    // The caller's payload must stay as it was, since the token is added to a copy.
    expect(payload).not.toHaveProperty('token');
    FakeTransfer.latest.succeed(200, '{"status":100,"result":{"createId":3}}');
    expect(((await sent) as HTTPResponse).data.result).toEqual({ createId: 3 });

    // Nobody answers this upload; the catch keeps a later failure from counting as unhandled.
    upload('https://elsewhere.example.org/files').catch(() => undefined);
    expect(FakeTransfer.latest.options.params).not.toHaveProperty('token');
  });

  it.each([
    { answer: 'no connection', fail: { code: 3 }, flags: { connectionFailed: true } },
    { answer: 'an abort', fail: { code: 4 }, flags: { interrupted: true } },
    { answer: 'a wrong address', fail: { code: 2 }, flags: { urlNotFound: true } },
    { answer: 'a missing file', fail: { code: 1, http_status: -1 }, flags: { status: undefined } },
    { answer: 'HTTP 500', fail: { code: 1, http_status: 500, body: 'Oops' }, flags: { status: 500 } },
    { answer: 'HTTP 503', fail: { code: 1, http_status: 503 }, flags: { connectionFailed: true } },
    { answer: 'an internal error', reply: envelope('INTERNAL_ERROR'), flags: { internalError: true } },
    { answer: 'an expired session', reply: envelope('SESSION_EXPIRED'), flags: { sessionExpired: true } },
    { answer: 'maintenance', reply: envelope('UNDER_MAINTENANCE'), flags: { maintenance: true } },
    { answer: 'a refusal', reply: envelope('NOT_ALLOWED'), flags: { stack: 'NOT_ALLOWED' } },
    { answer: 'the answer of a gateway', reply: '{"message":"no route"}', flags: { connectionFailed: true } },
    { answer: 'a refusal without a word', reply: envelope(null), flags: { status: 200 } },
  ])('takes $answer for what it is', async ({ fail, reply, flags }) => {
    const sent = upload();
    // Rows with `fail` end in the plugin's error callback, rows with `reply` arrive as HTTP 200
    // and are judged by their body.
    if (fail) FakeTransfer.latest.fail(fail);
    else FakeTransfer.latest.succeed(200, reply);
    // Makes the reason a plain value. Had the upload resolved, the check for `HTTPReject` below
    // would fail.
    const failure: unknown = await sent.catch((reason: unknown) => reason);
    expect(failure).toBeInstanceOf(HTTPReject);
    expect(failure).toMatchObject(flags);
  });

  it('gives up after a day of internal errors, not at the first one after a day without a connection', async () => {
    // 25 hours ago, so the request is older than the limit of a day. Without a `failCount` that
    // age alone must not end the retries.
    const firstTryTimestamp = Date.now() - 25 * 60 * 60 * 1000;
    const first = upload(URL, { firstTryTimestamp });
    FakeTransfer.latest.succeed(200, envelope('INTERNAL_ERROR'));
    await expect(first).rejects.toMatchObject({ internalError: true });

    // Six earlier failures select the entry with index 5 of the retry schedule. It has to reach a
    // day, or the upload would reject again and not resolve with nothing.
    const seventh = upload(URL, { firstTryTimestamp, failCount: 6 });
    FakeTransfer.latest.succeed(200, envelope('INTERNAL_ERROR'));
    expect(await seventh).toBeUndefined();
  });

  it('gives up after a minute without a byte, but lets the server work on a whole file as long as on any request', async () => {
    vi.useFakeTimers();
    try {
      const failures: unknown[] = [];
      // Collects failures without awaiting them, because the clock has to be moved while the
      // upload is still pending.
      const send = () => void upload().catch((failure: unknown) => failures.push(failure));
      const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
      const report = (loaded: number) => FakeTransfer.latest.onprogress!({ loaded, total: 100_000 });
      send();
      await pass(59);
      // Starts the minute anew: 118 seconds after the start nothing has failed, as only 59 have
      // passed since this report. Two more seconds make it 61.
      report(50_000);
      await pass(59);
      expect(failures).toEqual([]);
      await pass(2);
      expect(failures).toEqual([expect.objectContaining({ connectionFailed: true, timedOut: true })]);

      send();
      // With 200 bytes left of 100,000 the file counts as sent, and the longer wait for the server
      // applies: nothing fails at 89 seconds, and the failure has come at 91.
      report(99_800); // the closing lines of the form are not reported
      await pass(89);
      expect(failures).toHaveLength(1);
      await pass(2);
      expect(failures).toHaveLength(2);
    } finally {
      // Restored even when an expectation throws, so that the next tests do not run on a stopped
      // clock.
      vi.useRealTimers();
    }
  });

  it.each([
    { megabytes: 0.2, seconds: 90 },
    { megabytes: 1, seconds: 250 },
    { megabytes: 8, seconds: 600 },
  ])('waits $seconds s after the last of $megabytes MB, which may still be in the phone', async (file) => {
    vi.useFakeTimers();
    try {
      const failed = vi.fn();
      upload().catch(failed);
      const total = file.megabytes * 1_000_000;
      // A single report that everything is sent, so the wait depends on the size alone. It grows
      // with the file but not in proportion: 1 MB gets 250 seconds, 8 MB gets 600.
      FakeTransfer.latest.onprogress!({ loaded: total, total });
      // Stops one millisecond before the limit; the next step ends one millisecond after it. For
      // 0.2 MB these are 89,999 and 90,001 ms.
      await vi.advanceTimersByTimeAsync(file.seconds * 1000 - 1);
      expect(failed).not.toHaveBeenCalled();
      await vi.advanceTimersByTimeAsync(2);
      expect(failed).toHaveBeenCalledTimes(1);
    } finally {
      vi.useRealTimers();
    }
  });

  it('runs one upload at a time and none after the logout', async () => {
    const first = upload();
    // The newer upload wins: it aborts the first and does not wait for it.
    const second = upload();
    await expect(first).rejects.toMatchObject({ interrupted: true });
    // Reaches the service through the hook it registered in its constructor.
    TestBed.inject(HookService).execute('LOGOUT');
    await expect(second).rejects.toMatchObject({ interrupted: true });
  });
});
