import type { MovableClock } from 'server/MovableClock';

export interface ServerEvent {
  /** "alarm:confirmed", "CASE::ASSIGNED", "MEMO::NEW" and the like. */
  event: string;
  data: unknown;
}

const HOLD_MS = 50_000;

/** Events for phones. Each is kept until a poll of its user takes it. */
export class EventQueue {
  private readonly waiting = new Map<number, ServerEvent[]>();
  private readonly polls = new Set<() => void>();

  constructor(private readonly clock: MovableClock) {}

  push(userId: number, event: ServerEvent): void {
    this.waiting.set(userId, [...(this.waiting.get(userId) ?? []), event]);
    for (const look of [...this.polls]) look();
  }

  /** Waits for events of the given types ("memo", "alarm", "case"); an empty list when none came in time. */
  poll(userId: number, types: string[], gone: AbortSignal, holdMs = HOLD_MS): Promise<ServerEvent[]> {
    return new Promise((resolve) => {
      const end = (events: ServerEvent[]) => {
        this.clock.clearTimer(timer);
        this.polls.delete(look);
        gone.removeEventListener('abort', giveUp);
        resolve(events);
      };
      const look = () => {
        const events = this.take(userId, types);
        if (events.length) end(events);
      };
      const giveUp = () => end([]);
      const timer = this.clock.setTimer(giveUp, holdMs);
      if (gone.aborted) return giveUp();
      gone.addEventListener('abort', giveUp);
      this.polls.add(look);
      look();
    });
  }

  private take(userId: number, types: string[]): ServerEvent[] {
    const events = this.waiting.get(userId) ?? [];
    const isWanted = ({ event }: ServerEvent) => types.includes(event.split(':')[0].toLowerCase());
    this.waiting.set(
      userId,
      events.filter((event) => !isWanted(event)),
    );
    return events.filter(isWanted);
  }
}
