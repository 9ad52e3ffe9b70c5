/*
 * Fetches the user's or the default password rule by GET; the result is partial, so a requirement
 * may be absent, which asks for nothing.
 */
import { Injectable } from '@angular/core';
import { PasswordRule } from 'core/module/password/PasswordRule';
import { Broker } from 'core/utils/http/Broker';

@Injectable({ providedIn: 'root' })
export class PasswordRuleBroker extends Broker {
  getPasswordRule(): Promise<Partial<PasswordRule>> {
    return this.httpGet('passwd/rules');
  }

  getDefaultPasswordRule(): Promise<Partial<PasswordRule>> {
    return this.httpGet('passwd/rules/default');
  }
}
