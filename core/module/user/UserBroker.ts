/*
 * Makes the requests for the session, the password, the users and their identity cards. Most go
 * through the helpers of the base class; two build their URL themselves and call Http, which gives
 * them the whole response instead of the body alone. UserDAO stands in front of it: it takes the
 * token from the login reply and chooses between the queued logout and the immediate one.
 */
import { Injectable } from '@angular/core';
import type { Credentials } from 'core/module/user/Credentials';
import type { UserRecord } from 'core/module/user/UserRecord';
import { Broker } from 'core/utils/http/Broker';
import { Http } from 'core/utils/http/Http';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';
import type { DeviceRecord } from 'core/utils/platform/Device';
import { service } from 'core/utils/service';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type Canceller = PromiseLike<unknown>;
/** The phone, with its versions under the name that the server knows. */
type DeviceInfo = Omit<DeviceRecord, 'installedVersion'> & { version: DeviceRecord['installedVersion'] };

@Injectable({ providedIn: 'root' })
export class UserBroker extends Broker {
  /** The token is in the headers of the reply. */
  login(credentials: Credentials, uuid?: string, info?: DeviceInfo, canceller?: Canceller): Promise<HTTPResponse> {
    // Either the name and password are set or the card id, so some fields of the body are
    // undefined. The card id has several names on the server: tag_id here, tagId in the search,
    // authCardTagId in the user's record.
    const { username, password, tagId } = credentials;
    return this.httpPost('auth/app', {
      data: { username, password, tag_id: tagId, uuid, info },
      canceller,
      attempts: 3,
    });
  }

  /** By the queue, so that the server first learns what the user has done. */
  logout(): Promise<RequestTicket> {
    return this.httpPost('auth/logout', {
      data: {},
      offline: true,
      matter: null,
      isAutomated: true,
      isSessionBound: true,
      description: { type: 'LOG_OUT' },
    });
  }

  logoutAtOnce(): Promise<HTTPResponse> {
    // Not offline, so there is no ticket and a failure reaches the caller at once.
    // UserDAO.endSession catches it.
    return this.httpPost('auth/logout', { data: {} });
  }

  get(canceller?: Canceller): Promise<UserRecord> {
    // A repeated read changes nothing on the server, so it may be attempted three times.
    return this.httpGet('user', { canceller, attempts: 3 });
  }

  checkUserSession(canceller?: Canceller): Promise<HTTPResponse> {
    return service(Http).get(service(UrlBuilder).get('auth/check'), { canceller, isAutomated: true });
  }

  changePassword(password: string, canceller?: Canceller): Promise<HTTPResponse> {
    return this.httpPut('user', { data: { password }, canceller });
  }

  /** The user who owns the card. */
  getTagInfo(tagId: string, canceller?: Canceller): Promise<HTTPResponse<UserRecord>> {
    // An id with a reserved character would break the query: 'A&B' has to travel as 'A%26B'.
    const classifier = encodeURIComponent(tagId);
    return service(Http).get(service(UrlBuilder).get('users?tagId={classifier}', { classifier }), { canceller });
  }

  list(canceller?: Canceller): Promise<UserRecord[]> {
    return this.httpGet('users', { canceller });
  }

  assignTagToUser(userId: number, tagId: string, canceller?: Canceller): Promise<HTTPResponse> {
    return this.httpPut('user/{userId}', { ids: { userId }, data: { authCardTagId: tagId }, canceller });
  }
}
