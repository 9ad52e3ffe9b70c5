/*
 * Turns the hooks for requests, replies and failures into lines of the log file. After `init`,
 * both directions take the same path: the developers' console first, then the filters, then either
 * a short mark or a full line with URL and data. Full lines are limited by two cool-downs, which
 * the constructor sets up before the first hook can fire. Errors on the way end in a warning.
 */
import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { dayjs } from 'core/utils/helpers/dayjs';
import { HookService } from 'core/utils/HookService';
import { isEnvelope } from 'core/utils/http/Envelope';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import type { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Log } from 'core/utils/log/Log';
import { RequestConsole } from 'core/utils/log/RequestConsole';
import { service } from 'core/utils/service';
import { CoolDownService } from 'core/utils/time/CoolDownService';

/**
 * Ten full lines within 5 seconds are written, then that kind of line rests for 10 minutes.
 */
const LIMIT = { pauseMs: 600_000, calls: 10, windowMs: 5000 };
const LARGEST_DRIFT_MS = 120_000;

type Reply = HTTPResponse | HTTPReject;

/** Writes every request and reply into the log; what runs all the time only as a short mark. */
@Injectable({ providedIn: 'root' })
export class RequestLogger {
  private readonly config = inject(Config);
  private readonly console = inject(RequestConsole);
  private readonly coolDown = inject(CoolDownService);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);

  constructor() {
    // Separate names, so that many requests do not use up the share of the replies.
    for (const name of ['requestLogging', 'responseLogging']) {
      this.coolDown.addCoolDownConfig(name, LIMIT.pauseMs, LIMIT.calls, LIMIT.windowMs);
    }
  }

  init(): void {
    const { REQUEST, RESPONSE, API_ERROR, REQUEST_REJECTED } = this.hooks.HOOK;
    // Wrapped so that an exception while logging does not get back into the hook, and thereby to
    // the request itself.
    this.hooks.register(REQUEST, (request: HTTPRequest) => this.safely(() => this.logRequest(request)));
    for (const hook of [RESPONSE, API_ERROR, REQUEST_REJECTED]) {
      this.hooks.register(hook, (reply: Reply) => this.safely(() => this.logReply(reply)));
    }
  }

  private logRequest(request: HTTPRequest): void {
    const { options, url, data } = request;
    // Stands before the filters, so the console also shows feedbacks and calls without an id,
    // which the file leaves out.
    if (this.config.stage.dev.enable.consoleLog) this.console.remember(request);
    if (!options?.$reqId || options.isFeedback) return;
    if (options.isPoll) this.mark('poll', options);
    else if (!this.markActivity(options)) this.write('requestLogging', 'Req', options, url, data);
  }

  private logReply(reply: Reply): void {
    const { options, request, data, headers } = reply;
    if (this.config.stage.dev.enable.consoleLog) this.console.show(reply);
    if (!options?.$reqId || options.isFeedback) return;
    // Done before polls and automated calls are sorted out, so their replies reveal a wrong clock
    // too.
    this.checkClock(headers?.('Date'));

    const isRejected = reply instanceof HTTPReject;
    const sign = isRejected ? '!' : '+';
    // A poll that brought something is treated like an ordinary reply. Data that is no envelope
    // counts as empty here.
    if (options.isPoll && _.isEmpty(isEnvelope(data) ? data.result : undefined)) this.mark('poll', options, sign);
    else if (!this.markActivity(options, sign)) {
      this.write('responseLogging', isRejected ? 'Rej' : 'Resp', options, request?.url, data);
    }
  }

  /**
   * Tells whether a mark was written; on false the caller goes on to the full line.
   */
  private markActivity(options: HTTPReqOptions, sign?: string): boolean {
    if (options.isNotification) this.mark('activity', options, sign);
    else if (options.isNotificationPing) this.mark('ping', options, sign);
    else return false;
    return true;
  }

  private mark(marker: string, { $reqId }: HTTPReqOptions, sign = ''): void {
    // Two characters are enough to pair a reply with its request: "abcdefgh" gives "ab", then
    // "ab+" for a reply or "ab!" for a rejection.
    this.log.file.bulk(marker, $reqId.slice(0, 2) + sign, true);
  }

  private write(limit: string, text: string, options: HTTPReqOptions, url?: string, data?: unknown): void {
    // Automated calls leave before the cool-down is asked, so they take nothing from the ten lines
    // of the others.
    if (options.isAutomated || this.coolDown.isCooling(limit)) return;
    this.log.file.quiet(text, { $r: options.$reqId, url, data });
  }

  private checkClock(date: string | null | undefined): void {
    // A missing or unreadable date becomes NaN, and since no comparison with NaN is true, nothing
    // is written then. A server time 3 minutes off is 180,000 ms and gets a line, 1 minute does
    // not.
    const serverTime = Date.parse(date ?? '');
    if (Math.abs(serverTime - Date.now()) > LARGEST_DRIFT_MS) {
      this.log.file.quiet('ServerTime: ', dayjs(serverTime).format());
    }
  }

  private safely(write: () => void): void {
    try {
      write();
    } catch (error) {
      this.log.warn('Request not logged', error);
    }
  }
}

/** Start-up step. */
export function startRequestLogger(): void {
  service(RequestLogger).init();
}
