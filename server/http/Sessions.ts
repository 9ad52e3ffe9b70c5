import { randomBytes } from 'node:crypto';

const LIFETIME_MS = 12 * 60 * 60 * 1000;

interface Session {
  userId: number;
  /** The same for all tokens that one login was given. */
  login: symbol;
  expires: number;
  /** The next answer carries a new token. */
  renewalDue: boolean;
}

/** Who is logged in, by token. */
export class Sessions {
  private readonly sessions = new Map<string, Session>();

  constructor(private readonly now: () => number) {}

  open(userId: number, login = Symbol()): string {
    const token = `Basic ${randomBytes(32).toString('base64url')}`;
    this.sessions.set(token, { userId, login, expires: this.now() + LIFETIME_MS, renewalDue: false });
    return token;
  }

  userOf(token: string | undefined): number | null {
    return this.valid(token)?.userId ?? null;
  }

  /** Everybody who is logged in. */
  users(): Set<number> {
    return new Set(
      [...this.sessions.values()].filter(({ expires }) => expires > this.now()).map(({ userId }) => userId),
    );
  }

  /** Ends the login with all its tokens. */
  close(token: string): void {
    const login = this.sessions.get(token)?.login;
    for (const [other, session] of this.sessions) if (session.login === login) this.sessions.delete(other);
  }

  /** A new token when it is time for one. The old one stays good: requests under way still carry it. */
  renewed(token: string | undefined): string | undefined {
    const session = this.valid(token);
    if (!session || !(session.renewalDue || session.expires - this.now() < LIFETIME_MS / 2)) return undefined;
    session.renewalDue = false;
    return this.open(session.userId, session.login);
  }

  renewAll(): void {
    for (const session of this.sessions.values()) session.renewalDue = true;
  }

  expireAll(): void {
    this.sessions.clear();
  }

  private valid(token = ''): Session | undefined {
    const session = this.sessions.get(token);
    return session && session.expires > this.now() ? session : undefined;
  }
}
