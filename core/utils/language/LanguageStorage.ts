import { Injectable } from '@angular/core';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** The language while nobody is logged in. */
@Injectable({ providedIn: 'root' })
export class LanguageStorage extends LocalStorageApp<string> {
  constructor() {
    super('language');
  }
}
