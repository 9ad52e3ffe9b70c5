// Taken before a test's clock puts itself in their place.
const startTimer = globalThis.setTimeout.bind(globalThis);
const stopTimer = globalThis.clearTimeout.bind(globalThis);

/** Lets something ring in so many milliseconds. Gives back what prevents it. */
type Alarm = (ring: () => void, ms: number) => () => void;

interface Timer {
  due: number;
  /** Of one that repeats. */
  every?: number;
  work: () => void;
  alarm: Alarm;
  cancel?: () => void;
}

const byTimer: Alarm = (ring, ms) => {
  const timer = startTimer(ring, ms);
  return () => stopTimer(timer);
};

/** Work that asks for the next turn again and again would keep a moment from ever passing. */
const MOST_TURNS = 1000;
const SHORTEST_WAIT_MS = 4;

/** Goes by itself, like every clock, until somebody stops it and moves it on. What waits by it rings at its moment. */
export class MovableClock {
  /** Requests that the server keeps waiting, by the names that the phone gave them; all others it answers at once. */
  readonly held = new Set<string>();
  /** By how much it is ahead of the count. */
  private offset = 0;
  private stoppedAt?: number;
  private readonly timers = new Map<number, Timer>();
  private lastId = 0;
  private turns = 0;

  /** Without a time of its own it shows the computer's. */
  constructor(
    now?: number,
    private readonly count: () => number = Date.now,
  ) {
    if (now !== undefined) this.offset = Math.round(now - count());
  }

  /** Milliseconds since 1970, with fractions. */
  get time(): number {
    return this.stoppedAt ?? this.count() + this.offset;
  }

  get isStopped(): boolean {
    return this.stoppedAt !== undefined;
  }

  /** When the next timer rings. */
  get next(): number {
    return Math.ceil(this.nextTimer()?.[1].due ?? Infinity);
  }

  now(): number {
    return Math.floor(this.time);
  }

  setTimer(work: () => void, ms = 0, { repeats = false, alarm = byTimer } = {}): number {
    let wait = Math.max(0, ms | 0); // as in a browser: a wait that is too long for it is none at all
    if (this.turns > MOST_TURNS) wait = Math.max(wait, SHORTEST_WAIT_MS);
    const timer: Timer = { due: this.time + wait, work, alarm, ...(repeats && { every: Math.max(1, wait) }) };
    this.timers.set(++this.lastId, timer);
    if (!this.isStopped) this.arm(this.lastId, timer);
    return this.lastId;
  }

  clearTimer(id: number): void {
    this.timers.get(id)?.cancel?.();
    this.timers.delete(id);
  }

  protected get timerIds(): number[] {
    return [...this.timers.keys()];
  }

  /** Ends early when the signal fires. */
  wait(ms: number, signal?: AbortSignal): Promise<void> {
    return new Promise((resolve) => {
      const end = () => {
        this.clearTimer(timer);
        signal?.removeEventListener('abort', end);
        resolve();
      };
      const timer = this.setTimer(end, ms);
      if (signal?.aborted) end();
      else signal?.addEventListener('abort', end);
    });
  }

  /** Moves on from one due moment to the next, and stops there. It never goes back. */
  moveTo(time: number): void {
    this.stop();
    while (this.next <= time) {
      this.stopAt(this.next);
      this.ring();
    }
    this.stopAt(time);
  }

  stop(): void {
    if (this.isStopped) return;
    this.stoppedAt = Math.ceil(this.time);
    for (const timer of this.timers.values()) timer.cancel?.();
  }

  /** Goes on by itself from where it was stopped. */
  go(): void {
    if (this.stoppedAt === undefined) return;
    this.offset = this.stoppedAt - this.count();
    this.stoppedAt = undefined;
    this.turns = 0;
    for (const [id, timer] of this.timers) this.arm(id, timer);
  }

  protected stopAt(time: number): void {
    if (time <= this.time) return;
    this.stoppedAt = time;
    this.turns = 0;
  }

  /** Rings the first timer that is due; false when there is none. */
  protected ring(): boolean {
    const [id, timer] = this.nextTimer() ?? [];
    if (!timer || timer.due > this.time) return false;
    this.turns++;
    try {
      this.run(id!, timer);
    } catch (error) {
      startTimer(() => {
        throw error; // told like that of any timer, while the others go on
      });
    }
    return true;
  }

  private nextTimer(): [number, Timer] | undefined {
    let first: [number, Timer] | undefined;
    for (const entry of this.timers) if (!first || entry[1].due < first[1].due) first = entry;
    return first;
  }

  private arm(id: number, timer: Timer): void {
    timer.cancel = timer.alarm(() => this.run(id, timer), Math.max(0, timer.due - this.time));
  }

  private run(id: number, timer: Timer): void {
    if (timer.every === undefined) {
      this.timers.delete(id);
    } else {
      timer.due += timer.every;
      if (timer.due < this.time) timer.due = this.time + timer.every; // what was missed is not made up for
      if (!this.isStopped) this.arm(id, timer);
    }
    timer.work();
  }
}
