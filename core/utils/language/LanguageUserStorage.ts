import { Injectable } from '@angular/core';
import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';

/** The language of the user who is logged in. */
@Injectable({ providedIn: 'root' })
export class LanguageUserStorage extends LocalStorageUser<string> {
  constructor() {
    super('language');
  }
}
