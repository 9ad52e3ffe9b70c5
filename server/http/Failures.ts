/** What goes wrong, instead of the work unless it says otherwise. */
export type Fault =
  /** No answer, the connection stays open. */
  | { kind: 'silence' }
  /** The connection is closed without an answer. */
  | { kind: 'disconnect' }
  /** The work is done, then the connection is closed without an answer. */
  | { kind: 'lostAnswer' }
  /** The work is done, the answer comes later. */
  | { kind: 'delay'; ms: number }
  /** An HTTP status, with a body when one is given. */
  | { kind: 'status'; status: number; body?: unknown }
  /** The login page of a hotel's network. */
  | { kind: 'html' }
  | { kind: 'empty' }
  | { kind: 'maintenance' }
  | { kind: 'internalError' }
  | { kind: 'expiredSession' }
  | { kind: 'refusal'; code: string; additional?: unknown };

export type Failure = Fault & {
  /** How many requests it meets; without it, all until it is ended. */
  times?: number;
  /** How many matching requests pass before. */
  skip?: number;
  /** A route without its query, `*` for any one part of it; without it, every route. */
  route?: string;
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
};

/** Failures on command. The first one that matches a request meets it, and only that one counts it. */
export class Failures {
  private readonly failures = new Set<Failure>();

  /** Gives back what ends this failure. */
  add(failure: Failure): () => void {
    const own = { ...failure };
    this.failures.add(own);
    return () => void this.failures.delete(own);
  }

  clear(): void {
    this.failures.clear();
  }

  /** Whether requests may still meet one of this kind. */
  has(kind: Fault['kind']): boolean {
    return [...this.failures].some((failure) => failure.kind === kind);
  }

  take(method: string, route: string): Failure | undefined {
    for (const failure of this.failures) {
      if (!matches(failure, method, route)) continue;
      if (failure.skip) {
        failure.skip--;
        return undefined;
      }
      if (failure.times !== undefined && --failure.times <= 0) this.failures.delete(failure);
      return failure;
    }
    return undefined;
  }
}

function matches(failure: Failure, method: string, route: string): boolean {
  if (failure.method && failure.method !== method) return false;
  if (!failure.route) return true;
  const parts = failure.route.split('/');
  const given = route.split('/');
  return parts.length === given.length && parts.every((part, index) => part === '*' || part === given[index]);
}
