import type { AddressInfo } from 'node:net';
import type { FastifyInstance } from 'fastify';
import { Company } from 'server/company/Company';
import { EventQueue, type ServerEvent } from 'server/http/EventQueue';
import { Failures, type Failure } from 'server/http/Failures';
import type { RequestEntry } from 'server/http/RequestEntry';
import { Sessions } from 'server/http/Sessions';
import type { MovableClock } from 'server/MovableClock';
import { type Push, pushNews } from 'server/office/pushes';
import { TimeAlarms } from 'server/office/TimeAlarms';
import { RemoteConsole } from 'server/office/RemoteConsole';
import { happenings } from 'server/office/happenings';
import type { Releases } from 'server/updates/Releases';

/** The running server, as tests hold it in their hands. */
export class DevServer {
  readonly company: Company;
  /** Every request to the API since the start, oldest first. Empty it with `requests.length = 0`. */
  readonly requests: RequestEntry[] = [];
  readonly sessions: Sessions;
  readonly events: EventQueue;
  readonly remoteConsole: RemoteConsole;
  readonly failures = new Failures();
  readonly now = (): number => this.clock.now();
  readonly timeAlarms = new TimeAlarms(this);

  constructor(
    private readonly app: FastifyInstance,
    readonly clock: MovableClock,
    /** Offered where the server has a built app. */
    readonly releases: Releases,
  ) {
    this.company = new Company(clock.now());
    this.sessions = new Sessions(this.now);
    this.events = new EventQueue(clock);
    this.remoteConsole = new RemoteConsole(clock);
  }

  /** Starts on the port, or on a free one, and gives the base address without a slash at the end. */
  async listen(port = 0, host = '127.0.0.1'): Promise<string> {
    await this.app.listen({ port, host });
    return `http://localhost:${(this.app.server.address() as AddressInfo).port}`;
  }

  /** Also ends what is still open, such as polls and requests that get no answer. */
  async close(): Promise<void> {
    await this.app.close();
  }

  /** From now on requests fail like this. Gives back what ends this failure. */
  fail(failure: Failure): () => void {
    return this.failures.add(failure);
  }

  /** Ends all failures on command. */
  recover(): void {
    this.failures.clear();
  }

  /** Everybody has to log in again. */
  expireTokens(): void {
    this.sessions.expireAll();
  }

  /** The next answer to each session carries a new token. */
  renewTokens(): void {
    this.sessions.renewAll();
  }

  pushEvent(userId: number, event: ServerEvent): void {
    this.events.push(userId, event);
  }

  /** Something happens in the office: the event goes to the user, or to everybody who is logged in. */
  raiseEvent(event: string, data?: unknown, username?: string): ServerEvent {
    const told = { event, data: data ?? happenings[event]?.(this.company, this.now()) ?? {} };
    const named = this.company.users.filter((user) => user.username === username).map(({ id }) => id);
    for (const id of username === undefined ? this.sessions.users() : named) this.pushEvent(id, told);
    return told;
  }

  /** The office does something that the guard learns by push message. Whoever plays the push service delivers it. */
  push(subject: string, username = 'guard'): Push | undefined {
    return pushNews(this.company, this.now(), subject, username);
  }
}
