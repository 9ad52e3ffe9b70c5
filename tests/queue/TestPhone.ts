import { vi } from 'vitest';
import { defineLogStore } from 'core/utils/log/LogIndexStorage';
import { registerModels } from 'core/utils/model/modelRegistry';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { FollowUpSpot } from 'tests/queue/FollowUpSpot';
import { PhoneDatabases } from 'tests/queue/PhoneDatabases';
import { TestApp } from 'tests/queue/TestApp';

defineLogStore();
registerSyncStores();
registerModels({ HTTPReqOptions, HTTPRequest, HTTPResponse, CaseIdResponseMapper, RequestTicket });
registerModels({ MemoCommentReplyTicketLineSpot: FollowUpSpot });

const send = globalThis.fetch;
const SystemDate = Date;

/** What lasts when the app is killed: databases, local storage, the session, and the network around the phone. */
export class TestPhone {
  readonly databases = new PhoneDatabases();
  private clockOffset = 0;
  isOnline = true;
  /** Requests neither arrive nor fail, not even when they are cancelled. */
  isFrozen = false;
  /** How many requests have met that. */
  frozen = 0;
  session?: { id: number; username: string; token: string };
  /** Requests that have left the phone, and again with the reply once the app had it. */
  readonly traffic: { at: number; url: string; body: string; reply?: string }[] = [];
  /** All that popups and toasts have told the user. */
  readonly told: string[] = [];
  app: TestApp;

  constructor(readonly api: string) {
    localStorage.clear();
    vi.stubGlobal('fetch', (url: string, options: RequestInit) => this.fetch(url, options));
    this.app = new TestApp(this);
  }

  /** The app is gone from one moment to the next. */
  kill(): void {
    this.app.kill();
  }

  restart(): TestApp {
    this.app.kill();
    this.app = new TestApp(this);
    return this.app;
  }

  /** Sets the phone's clock; timers go on as they were. */
  moveClock(ms: number): void {
    this.clockOffset += ms;
    const now = () => SystemDate.now() + this.clockOffset;
    class PhoneDate extends SystemDate {
      constructor(...value: [number | string | Date] | []) {
        super(value.length ? value[0] : now());
      }
      static override now(): number {
        return now();
      }
    }
    vi.stubGlobal('Date', PhoneDate);
  }

  close(): void {
    this.kill();
    vi.unstubAllGlobals();
    this.databases.close();
  }

  private async fetch(url: string, options: RequestInit = {}): Promise<Response> {
    const { app } = this;
    await app.whileAlive();
    if (this.isFrozen) {
      this.frozen++;
      return new Promise(() => undefined);
    }
    if (!this.isOnline) throw new TypeError('Failed to fetch');
    const request = { url, body: options.body as string };
    this.traffic.push({ at: SystemDate.now(), ...request });
    try {
      const signals = [options.signal, app.gone].filter((signal) => !!signal);
      const reply = await send(url, { ...options, signal: AbortSignal.any(signals) });
      const text = await reply.text();
      await app.whileAlive();
      this.traffic.push({ at: SystemDate.now(), ...request, reply: text });
      return new Response(text, reply);
    } catch (error) {
      await app.whileAlive();
      throw error;
    }
  }
}
