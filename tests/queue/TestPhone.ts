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

/** What lasts when the app is killed: databases, local storage, the session, and the network around the phone. */
export class TestPhone {
  readonly databases = new PhoneDatabases();
  isOnline = true;
  session?: { id: number; username: string; token: string };
  /** All that popups have told the user. */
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

  /** Moves the phone's clock; timers go on as they were. */
  moveClock(ms: number): void {
    const now = Date.now() + ms;
    vi.useFakeTimers({ toFake: ['Date'] });
    const startedAt = performance.now();
    vi.setSystemTime(now);
    const tick = setInterval(() => vi.setSystemTime(now + performance.now() - startedAt), 1);
    this.stopClock();
    this.stopClock = () => clearInterval(tick);
  }

  close(): void {
    this.kill();
    this.stopClock();
    vi.useRealTimers();
    vi.unstubAllGlobals();
    this.databases.close();
  }

  private stopClock = (): void => undefined;

  private async fetch(url: string, options: RequestInit): Promise<Response> {
    const { app } = this;
    await app.whileAlive();
    if (!this.isOnline) throw new TypeError('Failed to fetch');
    try {
      const reply = await send(url, { ...options, signal: AbortSignal.any([options.signal!, app.gone]) });
      const text = await reply.text();
      await app.whileAlive();
      return new Response(text, reply);
    } catch (error) {
      await app.whileAlive();
      throw error;
    }
  }
}
