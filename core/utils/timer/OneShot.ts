/** The longest time that the page's own timers can wait for; with a longer one they fire at once. */
const LONGEST_WAIT_MS = 2 ** 31 - 1;

/**
 * Runs its callback once and never early, whoever notices first that the time has come: the phone's timer, the
 * heartbeat or the page's own timer. So an alarm goes off also when the phone's timer could not start or broke.
 */
export class OneShot {
  state: 'armed' | 'done' | 'cancelled' = 'armed';
  // Not the wall clock: it may be set while we wait.
  private readonly dueAt: number;
  private waiting?: ReturnType<typeof setTimeout>;

  constructor(
    ms: number,
    private readonly callback: () => void,
  ) {
    this.dueAt = performance.now() + ms;
    this.wait();
  }

  run(): void {
    if (this.state !== 'armed') return;
    this.end('done');
    this.callback();
  }

  runIfDue(): void {
    if (performance.now() >= this.dueAt) this.run();
  }

  cancel(): void {
    if (this.state === 'armed') this.end('cancelled');
  }

  private end(state: 'done' | 'cancelled'): void {
    this.state = state;
    clearTimeout(this.waiting);
  }

  private wait(): void {
    const restMs = Math.max(Math.ceil(this.dueAt - performance.now()), 0);
    this.waiting = setTimeout(
      () => {
        this.runIfDue();
        if (this.state === 'armed') this.wait();
      },
      Math.min(restMs, LONGEST_WAIT_MS),
    );
  }
}
