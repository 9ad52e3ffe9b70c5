/*
 * Holds for the session the list that `LanguageDAO` fetches and `ServerTexts` picks from.
 */
import { Injectable } from '@angular/core';
import { ContentLanguage } from 'core/utils/language/ContentLanguage';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** The languages in which the customer writes. */
@Injectable({ providedIn: 'root' })
export class LanguageSessionStorage extends SessionManager<ContentLanguage[]> {
  constructor() {
    super('language');
  }
}
