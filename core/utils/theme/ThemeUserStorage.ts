/*
 * Keeps a theme name for each user; the base class separates it from the app's record.
 */
import { Injectable } from '@angular/core';
import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';
import { ThemeName } from 'core/utils/theme/Theme';

@Injectable({ providedIn: 'root' })
export class ThemeUserStorage extends LocalStorageUser<ThemeName> {
  constructor() {
    super('theme');
  }
}
