/*
 * Holds the current user for UserDAO, as a session manager bound to the name 'user'.
 */
import { Injectable } from '@angular/core';
import type { User } from 'core/module/user/User';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** Who is logged in. */
@Injectable({ providedIn: 'root' })
export class UserSessionStorage extends SessionManager<User> {
  constructor() {
    super('user');
  }
}
