import { type SteadyMoment, steadyMoment } from 'core/utils/http/ageOf';
import { Model } from 'core/utils/model/Model';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

export interface iTicketLineSpot {
  /**
   * Sends the request, both times with this spot in its options: without arguments as the placeholder that waits, and
   * with what was kept of the parent's reply, and the placeholder's own body, for real.
   */
  onResolve(parent?: unknown, own?: unknown): PromiseLike<unknown> | undefined;
}

/**
 * The place in line of a request that needs the server's id of something still on its way. Each kind is a data class
 * that holds what its request needs as plain data.
 */
export abstract class TicketLineSpot extends Model implements iTicketLineSpot {
  /** When the user did it. */
  timestamp!: string;
  /** The same moment, for a phone whose clock is changed while it waits. */
  steadyTimestamp?: SteadyMoment;
  /** Of the request that it waits for. */
  ticket?: RequestTicket;
  resolved = false;
  /** The placeholder's id. The real request takes it over, so that the ticket stays good. */
  $reqId?: string;

  protected override setup(): void {
    this.steadyTimestamp = steadyMoment(Date.parse(this.timestamp));
  }

  abstract onResolve(parent?: unknown, own?: unknown): PromiseLike<unknown> | undefined;

  /** The parent's reply is here: sends the real request. */
  resolve(parent: unknown, own?: unknown): PromiseLike<unknown> | undefined {
    this.resolved = true;
    return this.onResolve(parent, own);
  }

  notify(): void {}

  /** Puts the placeholder into the queue. */
  take(): PromiseLike<unknown> | undefined {
    return this.onResolve();
  }
}
