import { Injectable, inject } from '@angular/core';
import { DebugStorageService } from 'core/module/debug/DebugStorageService';
import type { Credentials } from 'core/module/user/Credentials';
import type { User } from 'core/module/user/User';
import { UserBroker } from 'core/module/user/UserBroker';
import { UserMapper } from 'core/module/user/UserMapper';
import type { UserRecord } from 'core/module/user/UserRecord';
import { UserSessionStorage } from 'core/module/user/UserSessionStorage';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { NoUserSession } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Log } from 'core/utils/log/Log';
import type { Model } from 'core/utils/model/Model';
import { Device } from 'core/utils/platform/Device';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { Time } from 'core/utils/time/Time';

type Canceller = PromiseLike<unknown>;

/** The alarms stop before the server hears of the logout. */
const LOGOUT_DELAY_MS = 50;

/** Knows who is logged in, and tells the server about users. */
@Injectable({ providedIn: 'root' })
export class UserDAO {
  private readonly broker = inject(UserBroker);
  private readonly config = inject(Config);
  private readonly currentLogin = inject(CurrentLogin);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly mapper = inject(UserMapper);
  private readonly session = inject(UserSessionStorage);
  private readonly sessions = inject(SessionLoader);
  private readonly testCards = inject(DebugStorageService);
  private readonly time = inject(Time);
  private readonly token = inject(TokenSessionStorage);

  /** Nothing when nobody is logged in. */
  getCurrent(): User | undefined {
    return this.session.get();
  }

  /** Persists what the caller has changed in the current user: what lies at the path, or one model. */
  update(changed: string | Pick<Model, '$s'>): Promise<void> {
    return typeof changed === 'string' ? this.session.update(changed) : this.session.updateModel(changed);
  }

  /** Opens a session on the server, and an empty one here. The whole login is the matter of `LoginService`. */
  async login(credentials: Credentials, canceller?: Canceller): Promise<void> {
    this.sessions.startAnew();
    const login = this.currentLogin.id;
    const { installedVersion: version, ...device } = _.cloneDeep(Device);
    const reply = await this.broker.login(credentials, Device.uuid, { ...device, version }, canceller);
    // Somebody else's card may have been quicker.
    if (login !== this.currentLogin.id) throw new NoUserSession();
    const token = reply.headers?.('Authorization');
    if (!token || token.trim() === 'Basic') {
      void this.token.unset();
      throw new NoUserSession();
    }
    this.token.setToken(token);
  }

  /** Loads who has just logged in, without making him the current user. */
  async get(credentials: Credentials, canceller?: Canceller): Promise<User> {
    const user = this.mapper.map(await this.broker.get(canceller));
    this.offerForTests([user]);
    // The offline mode logs him in again by itself.
    if (!user.tagId) user.password = credentials.password;
    // His card opens the app like a password, so the stored session must not hold it either.
    Object.defineProperty(user, 'tagId', { enumerable: false });
    return user;
  }

  /** Only tells the server; `skipQueue` does it at once, for screens on which nobody works. */
  logout(): Promise<RequestTicket>;
  logout(skipQueue: true): Promise<HTTPResponse>;
  async logout(skipQueue = false): Promise<HTTPResponse | RequestTicket> {
    if (skipQueue) return this.broker.logoutAtOnce();
    void this.log.file.quiet('Logout');
    this.hooks.execute(this.hooks.HOOK.BEFORE_LOGOUT);
    await this.time.delay(LOGOUT_DELAY_MS);
    return this.broker.logout();
  }

  /**
   * For a user who turns back before he has begun to work. To be called when he leaves: the login screen throws the
   * session away, and the server would keep it open.
   */
  endSession(): void {
    if (!this.token.getToken()) return; // the server was faster, or has never heard of him
    this.logout(true).catch(() => undefined); // it ends the session later by itself
  }

  async list(canceller?: Canceller): Promise<User[]> {
    const users = (await this.broker.list(canceller)).map((record) => this.mapper.map(record));
    this.offerForTests(users);
    return users;
  }

  /** Without a `tagId` the user has no card any more. */
  assignTagToUser({ id, tagId }: Pick<User, 'id' | 'tagId'>, canceller?: Canceller): Promise<HTTPResponse> {
    return this.broker.assignTagToUser(id, tagId ?? '', canceller);
  }

  /** Rejects when the server no longer knows the session. */
  checkUserSession(canceller?: Canceller): Promise<HTTPResponse> {
    return this.broker.checkUserSession(canceller);
  }

  changePassword(password: string, canceller?: Canceller): Promise<HTTPResponse> {
    return this.broker.changePassword(password, canceller);
  }

  getTagInfo(tagId: string, canceller?: Canceller): Promise<HTTPResponse<UserRecord>> {
    return this.broker.getTagInfo(tagId, canceller);
  }

  /** Only the few users of a test company, never all cards of a customer. */
  private offerForTests(users: User[]): void {
    if (!this.config.stage.debug || users.length >= 10) return;
    for (const user of users) this.testCards.saveAccessCard(user);
  }
}
