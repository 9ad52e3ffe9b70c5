import { Injectable } from '@angular/core';
import { Broker } from 'core/utils/http/Broker';
import { ContentLanguageRecord } from 'core/utils/language/ContentLanguage';

@Injectable({ providedIn: 'root' })
export class LanguageBroker extends Broker {
  getLanguages(canceller?: PromiseLike<unknown>): Promise<ContentLanguageRecord[]> {
    return this.httpGet('client/languages', { canceller });
  }
}
