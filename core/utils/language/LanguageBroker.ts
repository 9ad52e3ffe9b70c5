/*
 * Loads the languages of the customer as the server records them, inactive ones included.
 * `resultOf` unwraps the reply and throws an `HTTPReject` when it holds no object.
 */
import { Injectable, inject } from '@angular/core';
import { Http } from 'core/utils/http/Http';
import { resultOf } from 'core/utils/http/resultOf';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';
import { ContentLanguageRecord } from 'core/utils/language/ContentLanguage';

@Injectable({ providedIn: 'root' })
export class LanguageBroker {
  private readonly http = inject(Http);
  private readonly urls = inject(UrlBuilder);

  async getLanguages(canceller?: PromiseLike<unknown>): Promise<ContentLanguageRecord[]> {
    return resultOf(await this.http.get<ContentLanguageRecord[]>(this.urls.get('client/languages'), { canceller }));
  }
}
