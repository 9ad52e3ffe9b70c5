import { Injectable, inject } from '@angular/core';
import type { Credentials } from 'core/module/user/Credentials';
import type { UserRecord } from 'core/module/user/UserRecord';
import { Http } from 'core/utils/http/Http';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { resultOf } from 'core/utils/http/resultOf';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';
import type { DeviceRecord } from 'core/utils/platform/Device';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type Canceller = PromiseLike<unknown>;
/** The phone, with its versions under the name that the server knows. */
type DeviceInfo = Omit<DeviceRecord, 'installedVersion'> & { version: DeviceRecord['installedVersion'] };

@Injectable({ providedIn: 'root' })
export class UserBroker {
  private readonly http = inject(Http);
  private readonly urls = inject(UrlBuilder);

  /** The token is in the headers of the reply. */
  login(credentials: Credentials, uuid?: string, info?: DeviceInfo, canceller?: Canceller): Promise<HTTPResponse> {
    const { username, password, tagId } = credentials;
    const body = { username, password, tag_id: tagId, uuid, info };
    return this.http.post(this.urls.get('auth/app'), body, { canceller, attempts: 3 });
  }

  /** By the queue, so that the server first learns what the user has done. */
  logout(): Promise<RequestTicket> {
    return this.http.post(
      this.urls.get('auth/logout'),
      {},
      {
        offline: true,
        isAutomated: true,
        isSessionBound: true,
        description: { type: 'LOG_OUT' },
      },
    );
  }

  logoutAtOnce(): Promise<HTTPResponse> {
    return this.http.post(this.urls.get('auth/logout'), {});
  }

  async get(canceller?: Canceller): Promise<UserRecord> {
    return resultOf(await this.http.get<UserRecord>(this.urls.get('user'), { canceller, attempts: 3 }));
  }

  checkUserSession(canceller?: Canceller): Promise<HTTPResponse> {
    return this.http.get(this.urls.get('auth/check'), { canceller, isAutomated: true });
  }

  changePassword(password: string, canceller?: Canceller): Promise<HTTPResponse> {
    return this.http.put(this.urls.get('user'), { password }, { canceller });
  }

  /** Under `result` the user who owns the card. */
  getTagInfo(tagId: string, canceller?: Canceller): Promise<HTTPResponse<UserRecord>> {
    const classifier = encodeURIComponent(tagId);
    return this.http.get(this.urls.get('users?tagId={classifier}', { classifier }), { canceller });
  }

  async list(canceller?: Canceller): Promise<UserRecord[]> {
    return resultOf(await this.http.get<UserRecord[]>(this.urls.get('users'), { canceller }));
  }

  assignTagToUser(userId: number, tagId: string, canceller?: Canceller): Promise<HTTPResponse> {
    return this.http.put(this.urls.get('user/{userId}', { userId }), { authCardTagId: tagId }, { canceller });
  }
}
