/*
 * Uploads a file with its form fields and turns the outcome into a response, an `HTTPReject` or
 * nothing. `uploadFile` aborts the running upload, starts a `Transfer` and waits for it; an answer
 * is judged by `finish`, a broken transfer by `explain`, and both build their errors with
 * `reject`. The running transfer is shared through `current`, so that a new upload or the logout
 * can end it.
 */
import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { NotAllowed } from 'core/utils/errors/$error';
import { Transfer, TransferCode, TransferFailure } from 'core/utils/files/Transfer';
import { ageOf } from 'core/utils/http/ageOf';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { isEnvelope, refusalIn } from 'core/utils/http/Envelope';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { HTTPResponseCode } from 'core/utils/http/HTTPResponseCode';
import { OwnServer } from 'core/utils/http/OwnServer';
import { parseBody } from 'core/utils/http/parseBody';
import { RequestBody } from 'core/utils/http/RequestBody';
import { FAILED_REQUEST_RETRY_INTERVAL_IN_MS } from 'core/utils/http/retrySchedule';
import { SessionExpiry } from 'core/utils/http/SessionExpiry';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';

const { ERROR } = HTTPResponseCode;
const BROWSER_ANSWER_MS = 2000;
/** An upload that the server cannot digest for a day is given up. The time without a connection does not count. */
const LONGEST_RETRY_MS = 24 * 60 * 60 * 1000;

interface Upload {
  url: string;
  options: HTTPReqOptions;
  /**
   * The login at the start of the upload, compared when the answer comes, which may be after
   * another user has logged in.
   */
  login: number;
}

/** Sends a file of the phone as a form, one at a time. */
@Injectable({ providedIn: 'root' })
export class FileUploadService {
  private readonly config = inject(Config);
  private readonly expiry = inject(SessionExpiry);
  private readonly log = inject(Log);
  private readonly login = inject(CurrentLogin);
  private readonly platform = inject(Platform);
  private readonly server = inject(OwnServer);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly token = inject(TokenSessionStorage);
  /**
   * At most one transfer; undefined while nothing is being uploaded.
   */
  private current?: Transfer;

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.LOGOUT, () => this.abort());
  }

  /** Resolves with nothing when the upload was given up. */
  async uploadFile(url: string, payload: RequestBody, given: object): Promise<HTTPResponse | undefined> {
    // Ready-made options are used as the same object, anything else is copied into new ones.
    const options = given instanceof HTTPReqOptions ? given : new HTTPReqOptions({ ...given });
    if (this.platform.isBrowser) {
      this.toasts.showLongToast('In der Browser-Version funktioniert der Dateiupload nicht');
      await this.time.delay(BROWSER_ANSWER_MS);
      // The caller sees a response without data, not a failure, although nothing was sent.
      return new HTTPResponse({ options });
    }
    // Must come before `current` is replaced, or the older transfer would run on where `abort`
    // can't reach it.
    this.abort();
    const { file } = payload;
    if (typeof file !== 'string') throw new NotAllowed('Not a string');

    const transfer = new Transfer(file, this.config.stage.httpTimeout, () => this.tellDone(options));
    const upload: Upload = { url, options, login: this.login.id };
    this.current = transfer;
    // Milliseconds since the first try: a `firstTryTimestamp` five seconds back gives 5000 or
    // slightly more.
    const timeOffset = ageOf(options);
    this.log.file.info(`Upload: ${transfer.name}`, { url, timeOffset });
    try {
      // A copy: the token must not get into the stored request.
      const fields = { ...payload, timeOffset, ...(this.server.owns(url) && { token: this.token.getToken() }) };
      const { status, body, headers } = await transfer.start(url, fields, options);
      // Stays inside the `try`, so what `finish` throws passes the `catch` below, which lets it
      // through unchanged.
      return this.finish(upload, transfer, status, typeof body === 'string' ? parseBody(body) : body, headers);
    } catch (failure) {
      throw failure instanceof TransferFailure ? this.explain(upload, transfer, failure) : failure;
    } finally {
      // An aborted transfer gets here after its successor has taken its place. Without the
      // comparison it would clear the newer one, and a logout could no longer end that.
      if (this.current === transfer) this.current = undefined;
    }
  }

  private abort(): void {
    if (!this.current) return;
    this.log.file.info(`Aborting upload: ${this.current.progressText}`);
    this.current.abort();
    this.current = undefined;
  }

  private tellDone({ uploadLocale }: HTTPReqOptions): void {
    this.toasts.showShortToast(uploadLocale ?? 'UPLOADING_FILE', { i18nParam: { percent: 100 } });
  }

  /** The server has answered, which does not yet mean that it has the file. */
  private finish(
    upload: Upload,
    transfer: Transfer,
    status: number,
    data: unknown,
    headers: unknown,
  ): HTTPResponse | undefined {
    const refusal = refusalIn(data);
    // A refusal may come without a word. Its null becomes undefined here, while `refusal` itself
    // still leads to the rejection below.
    const reason = refusal?.msg ?? undefined;
    if (reason === ERROR.INTERNAL_ERROR) {
      this.log.error(`Upload failed: ${transfer.progressText}`, { status, data });
      // Judged by the number of failures, not by the age of the request: a first internal error
      // counts as 0 ms and is thrown, even when the file has waited 25 hours for a connection.
      if (triedFor(upload.options.failCount) >= LONGEST_RETRY_MS) return undefined;
      throw this.reject(upload, { stack: reason, internalError: true });
    }
    // A late answer to an earlier login must not end the session of the present one.
    if (reason === ERROR.SESSION_EXPIRED && upload.login === this.login.id) this.expiry.handle();
    // Either sign is enough: a refusal in the body counts even with HTTP 200, and a status outside
    // 200 to 299 counts even without one.
    if (refusal || status < 200 || status >= 300) {
      this.log.warn(`Upload refused: ${transfer.name}`, { status, data });
      // The flags are true or undefined, not false, so a reason that doesn't apply stays unset.
      throw this.reject(upload, {
        status,
        data,
        stack: reason,
        sessionExpired: reason === ERROR.SESSION_EXPIRED || undefined,
        maintenance: reason === ERROR.UNDER_MAINTENANCE || undefined,
      });
    }
    // A success without an envelope, such as {"message":"no route"}, comes from something in
    // between and is treated as a lost connection. Other servers may answer in whatever form they
    // like.
    if (this.server.owns(upload.url) && !isEnvelope(data)) {
      this.log.warn(`Upload not answered by the server: ${transfer.name}`, { status, data });
      throw this.reject(upload, { status, data, interrupted: true, connectionFailed: true });
    }
    this.log.file.info(`Upload finished: ${transfer.name}`, data);
    return new HTTPResponse({ data, status, headers, options: upload.options });
  }

  /**
   * Translates the code of a broken transfer into the flags by which callers tell failures apart.
   * A missing file and unknown codes get no flag, only the code in `stack`.
   */
  private explain(upload: Upload, transfer: Transfer, { code, cause }: TransferFailure): HTTPReject {
    const { name, progressText } = transfer;
    const fields: Partial<HTTPReject> = { stack: `Filetransfer error: ${code}` };
    if (code === TransferCode.NO_CONNECTION) {
      fields.connectionFailed = true;
      // Set only when the wait ran out; a connection that the phone itself reports as lost leaves
      // it undefined.
      fields.timedOut = cause === NO_ANSWER || undefined;
      this.log.warn(`Upload disconnected: ${progressText}`);
    } else if (code === TransferCode.ABORTED) {
      fields.interrupted = true;
      this.log.warn(`Upload aborted: ${progressText}`);
    } else if (code === TransferCode.INVALID_URL) {
      fields.urlNotFound = true;
      this.log.warn(`Upload url invalid: ${name}`);
    } else if (code === TransferCode.FILE_NOT_FOUND) {
      this.log.warn(`Upload file missing: ${name}`);
    } else {
      this.log.warn(`Upload failed: ${progressText}`, cause);
    }
    return this.reject(upload, fields);
  }

  /**
   * The file went through the plugin, so a request is put together here for the error to carry.
   */
  private reject({ url, options }: Upload, fields: Partial<HTTPReject>): HTTPReject {
    return new HTTPReject({ ...fields, options, request: new HTTPRequest({ url, method: 'POST', options }) });
  }
}

/** How long the queue has been at it after so many failures. */
function triedFor(failCount = 0): number {
  // The first failure has index 0 and the sixth index 5. With none the index is -1, which finds
  // nothing and gives 0.
  return FAILED_REQUEST_RETRY_INTERVAL_IN_MS[failCount - 1] ?? 0;
}
