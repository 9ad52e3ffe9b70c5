import type { Sent } from 'core/utils/sync/isSafe';

/** The buttons of a clock. With a canceller the server is told at once, if the clock can do that; else by the queue. */
export interface TimeTrackActions {
  start(canceller?: PromiseLike<unknown>): Promise<Sent>;
  stop(canceller?: PromiseLike<unknown>): Promise<Sent>;
  pause(canceller?: PromiseLike<unknown>): Promise<Sent>;
  resume(canceller?: PromiseLike<unknown>): Promise<Sent>;
}
