import { Injectable, inject } from '@angular/core';
import { ProtectedStorage } from 'core/utils/storage/ProtectedStorage';
import { SessionLoaderStorage } from 'core/utils/storage/session/SessionLoaderStorage';
import { SessionManager, SliceStore } from 'core/utils/storage/session/SessionManager';
import { Token } from 'core/utils/storage/session/Token';

const SECRET = 'token';

/** The server's session token. In the session like any slice, but kept in protected storage, not among its rows. */
@Injectable({ providedIn: 'root' })
export class TokenSessionStorage extends SessionManager<Token> {
  private readonly secrets = inject(ProtectedStorage);
  private readonly times = inject(SessionLoaderStorage);

  constructor() {
    super('token');
    this.secrets.onKept(SECRET, () => this.times.forgetOldToken());
  }

  setToken(key: string): void {
    void this.set(new Token({ key }));
  }

  getToken(): string | undefined {
    return this.get()?.key;
  }

  /** What an earlier start of the app has kept. */
  async restore(): Promise<Token | undefined> {
    const key = await this.secrets.read(SECRET);
    return key ? new Token({ key }) : undefined;
  }

  /** Forgets the kept token, whether or not the session is being persisted. */
  forget(): Promise<void> {
    this.times.noteOldToken();
    return this.secrets.remove(SECRET);
  }

  protected override store(): SliceStore {
    const keep = () => this.secrets.write(SECRET, this.getToken() ?? '');
    return { save: keep, update: keep, updateModel: keep, unset: () => this.forget() };
  }
}
