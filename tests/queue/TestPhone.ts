import { vi } from 'vitest';
import { clock } from 'phone/testing/clock';
import type { StageConfig } from 'core/utils/config/StageConfig';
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

/** What lasts when the app is killed: databases, local storage, the session, and the network around the phone. */
export class TestPhone {
  readonly databases = new PhoneDatabases();
  /** What the phone protects with its screen lock. */
  readonly secrets = new Map<string, string>();
  private clockOffset = 0;
  isOnline = true;
  /** A request that is sent with the position waits for it. */
  positionTakesMs = 0;
  /** Requests neither arrive nor fail, not even when they are cancelled. */
  isFrozen = false;
  /** How many requests have met that. */
  frozen = 0;
  session?: { id: number; username: string; token: string };
  /** Requests that have left the phone, and again with the reply once the app had it. */
  readonly traffic: { at: number; method: string; url: string; body: string; reply?: string }[] = [];
  /** All that popups and toasts have told the user. */
  readonly told: string[] = [];
  app: TestApp;

  /** Impatient, for tests in which time goes by itself. With an empty `pace` the app is as it is. */
  constructor(
    readonly api: string,
    readonly pace: Partial<StageConfig> = { resyncTime: 50, httpTimeout: 2000 },
  ) {
    localStorage.clear();
    this.app = this.start();
  }

  protected start(): TestApp {
    this.connect();
    return new TestApp(this);
  }

  /** The app is gone from one moment to the next. */
  kill(): void {
    this.app.kill();
  }

  restart(): TestApp {
    this.app.kill();
    this.app = this.start();
    return this.app;
  }

  /** Sets the phone's clock; timers go on as they were. */
  moveClock(ms: number): void {
    this.clockOffset += ms;
    clock.turn(ms);
  }

  close(): void {
    this.kill();
    this.moveClock(-this.clockOffset);
    vi.unstubAllGlobals();
    this.databases.close();
  }

  protected connect(): void {
    vi.stubGlobal('fetch', (url: string, options: RequestInit) => this.fetch(url, options));
  }

  private async fetch(url: string, options: RequestInit = {}): Promise<Response> {
    const { app } = this;
    await app.whileAlive();
    if (this.isFrozen) {
      this.frozen++;
      return new Promise(() => undefined);
    }
    if (!this.isOnline) throw new TypeError('Failed to fetch');
    const request = { method: options.method ?? 'GET', url, body: options.body as string };
    this.traffic.push({ at: clock.now(), ...request });
    try {
      const signals = [options.signal, app.gone].filter((signal) => !!signal);
      const reply = await send(url, { ...options, signal: AbortSignal.any(signals) });
      const text = await reply.text();
      await app.whileAlive();
      this.traffic.push({ at: clock.now(), ...request, reply: text });
      return new Response(text, reply);
    } catch (error) {
      await app.whileAlive();
      throw error;
    }
  }
}
