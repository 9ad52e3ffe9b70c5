import { UnderWay } from 'phone/testing/UnderWay';
import { MovableClock } from 'server/MovableClock';

/** '20 min', or milliseconds. */
export type Span = number | `${number} ${'s' | 'min' | 'h' | 'd'}`;

const UNIT_MS = { s: 1000, min: 60_000, h: 3_600_000, d: 86_400_000 };

export function toMs(span: Span): number {
  if (typeof span === 'number') return span;
  const [count, unit] = span.split(' ') as [string, keyof typeof UNIT_MS];
  return Number(count) * UNIT_MS[unit];
}

/** What a server that runs elsewhere says when it is taken along. */
export interface ServerTime {
  /** When it has something to do next. */
  next: number;
  /** The requests that it keeps waiting until then. */
  held: string[];
}

// Taken before the time of the page is.
const start = globalThis.setTimeout.bind(globalThis);
const elapsed = performance.now.bind(performance);
const channel = 'setImmediate' in globalThis ? undefined : new MessageChannel();
const nextTurn = () =>
  new Promise<void>((resolve) => {
    if (channel) {
      channel.port1.onmessage = () => resolve();
      channel.port2.postMessage(undefined);
    } else {
      setImmediate(resolve);
    }
  });
const aMoment = () => new Promise<void>((resolve) => start(resolve, 1));

/** What one turn leaves behind may begin something in the next one. */
const QUIET_TURNS = 2;
const PATIENCE_MS = 60_000;

/** The clock of the app and its phone. A test lets an hour pass on it, with all that happens within. */
export class TestClock extends MovableClock {
  readonly underWay = new UnderWay(() => (this.takeAlong && this.isStopped ? this.time : undefined));
  /** By how much the phone shows a wrong time. */
  private turned = 0;
  private server: ServerTime = { next: Infinity, held: [] };
  /** The state of the requests in which the server was last seen to keep all of them waiting. */
  private heldSince = -1;

  /** A server of the same test has this clock; one that runs elsewhere is taken along. */
  constructor(
    now = Date.now(),
    private readonly takeAlong?: (time?: number) => Promise<ServerTime>,
  ) {
    super(now, elapsed); // whatever happens to the computer's own clock
  }

  /** What the phone shows, in milliseconds since 1970. */
  shown(): number {
    return this.now() + this.turned;
  }

  /** Somebody turns the hands of the phone's clock, ahead or back. Whatever waits goes on waiting. */
  turn(span: Span): void {
    this.turned += toMs(span);
  }

  /** The phone is switched off: nothing that waits on it comes to pass. */
  forgetTimers(): void {
    for (const timer of this.timerIds) this.clearTimer(timer);
  }

  pass(span: Span): Promise<void> {
    return this.passUntil(Math.ceil(this.time) + toMs(span));
  }

  /** From one due moment to the next. What is under way ends before time goes on. */
  async passUntil(end: number): Promise<void> {
    this.stop();
    this.heldSince = -1; // the test may have done something at the server
    try {
      for (;;) {
        await this.rest();
        if (this.ring()) continue;
        if (this.time >= end) return;
        this.stopAt(Math.min(this.next, this.server.next, end));
      }
    } finally {
      await this.takeAlong?.(this.time);
      this.go();
      await this.takeAlong?.();
    }
  }

  private async rest(): Promise<void> {
    const { underWay } = this;
    let busySince: number | undefined;
    for (let turn = 0; turn < QUIET_TURNS; turn++) {
      await nextTurn();
      if (!underWay.names.length && (await this.areHeld())) continue;
      busySince ??= elapsed();
      if (elapsed() - busySince > PATIENCE_MS) {
        throw new Error(`Time cannot pass, this does not end: ${[...underWay.names, ...underWay.requests].join(', ')}`);
      }
      await aMoment();
      turn = -1;
    }
  }

  /** Whether the server has seen all requests and answers none of them before a later time. */
  private async areHeld(): Promise<boolean> {
    const { requests, changes } = this.underWay;
    if (this.takeAlong) {
      if (changes === this.heldSince && this.server.next > this.time) return true;
      this.server = await this.takeAlong(this.time);
    }
    const held = this.takeAlong ? new Set(this.server.held) : this.held;
    if (changes !== this.underWay.changes || [...requests].some((request) => !held.has(request))) return false;
    this.heldSince = changes;
    return true;
  }
}
