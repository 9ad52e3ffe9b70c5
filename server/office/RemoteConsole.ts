import type { MovableClock } from 'server/MovableClock';

interface ConsoleLine {
  time: string;
  /** "warn", "error" and the like. */
  type: string;
  message: string;
}

const HOLD_MS = 50_000;

/** What developers see of phones in the field, and can tell them to do. */
export class RemoteConsole {
  readonly lines: ConsoleLine[] = [];
  /** By the id of the phone, until it asks. */
  private readonly orders = new Map<string, string[]>();
  /** Phones that ask right now. */
  private readonly asking = new Map<string, () => void>();

  constructor(private readonly clock: MovableClock) {}

  /** "update" is the one command that the app knows. */
  order(phone: string, command: string): { waiting: number } {
    const waiting = [...(this.orders.get(phone) ?? []), command];
    this.orders.set(phone, waiting);
    this.asking.get(phone)?.();
    return { waiting: this.orders.get(phone)!.length };
  }

  /** Waits for the next command; null when none came in time. */
  nextOrder(phone: string, gone: AbortSignal): Promise<string | null> {
    this.asking.get(phone)?.(); // it has given up its last request
    return new Promise((resolve) => {
      const answer = () => {
        this.clock.clearTimer(timer);
        this.asking.delete(phone);
        gone.removeEventListener('abort', answer);
        // A phone that has hung up gets it with its next request.
        resolve((!gone.aborted && this.orders.get(phone)?.shift()) || null);
      };
      const timer = this.clock.setTimer(answer, HOLD_MS);
      gone.addEventListener('abort', answer);
      this.asking.set(phone, answer);
      if (this.orders.get(phone)?.length || gone.aborted) answer();
    });
  }
}
