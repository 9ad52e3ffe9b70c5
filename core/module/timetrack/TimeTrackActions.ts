/** The buttons of a clock. With a canceller the server is told at once, if the clock can do that; else by the queue. */
export interface TimeTrackActions {
  start(canceller?: PromiseLike<unknown>): Promise<unknown>;
  stop(canceller?: PromiseLike<unknown>): Promise<unknown>;
  pause(canceller?: PromiseLike<unknown>): Promise<unknown>;
  resume(canceller?: PromiseLike<unknown>): Promise<unknown>;
}
