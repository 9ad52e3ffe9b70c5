/*
 * Keeps one theme name for the whole app, whoever is logged in; reading and writing are inherited.
 */
import { Injectable } from '@angular/core';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';
import { ThemeName } from 'core/utils/theme/Theme';

/** What the login screen looks like. */
@Injectable({ providedIn: 'root' })
export class ThemeStorage extends LocalStorageApp<ThemeName> {
  constructor() {
    super('theme');
  }
}
