import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { Theme, ThemeName, isTheme } from 'core/utils/theme/Theme';
import { ThemeStorage } from 'core/utils/theme/ThemeStorage';
import { ThemeUserStorage } from 'core/utils/theme/ThemeUserStorage';

const FOLDER = '/themes/';

/** Decides whether the app is dark or light: as last chosen on this phone, after a login as its user wants it. */
@Injectable({ providedIn: 'root' })
export class ThemeDAO {
  readonly THEMES = Theme;
  readonly DEFAULT_THEME = Theme.DARK;
  /** Not set before the first theme was applied. */
  currentlyUsed?: ThemeName;
  private readonly log = inject(Log);
  private readonly systemStorage = inject(ThemeStorage);
  private readonly userStorage = inject(ThemeUserStorage);

  get isDark(): boolean {
    return (this.currentlyUsed ?? this.DEFAULT_THEME) === Theme.DARK;
  }

  loadSystemTheme(): void {
    this.load(this.systemStorage);
  }

  /** Needs a logged-in user, like the others with his name. */
  loadUserTheme(): void {
    this.load(this.userStorage);
  }

  getUserTheme(): ThemeName {
    return this.read(this.userStorage) ?? this.DEFAULT_THEME;
  }

  /** The login screen keeps it, too. */
  saveUserTheme(name: ThemeName): void {
    this.userStorage.set(name);
    this.systemStorage.set(name);
    this.apply(name);
  }

  private load(storage: ThemeStorage | ThemeUserStorage): void {
    const stored = this.read(storage);
    if (!stored) storage.set(this.DEFAULT_THEME);
    this.apply(stored ?? this.DEFAULT_THEME);
  }

  /** A damaged record is no reason to let nobody log in. */
  private read(storage: ThemeStorage | ThemeUserStorage): ThemeName | undefined {
    try {
      const name = storage.get();
      return isTheme(name) ? name : undefined;
    } catch (error) {
      this.log.warn('Theme not readable', error);
      return undefined;
    }
  }

  /** The page has the style sheet of one theme. Its address gets the name of the other one. */
  private apply(name: ThemeName): void {
    try {
      const sheets = [...document.querySelectorAll<HTMLLinkElement>('link[rel=stylesheet]')];
      const sheet = sheets.find(({ href }) => href.includes(FOLDER));
      if (!sheet) return;
      // An installed update lies in a folder whose name may contain anything.
      const start = sheet.href.lastIndexOf(FOLDER) + FOLDER.length;
      const file = sheet.href.slice(start);
      if (!file.includes(name)) {
        sheet.href = sheet.href.slice(0, start) + file.replaceAll(this.currentlyUsed ?? this.DEFAULT_THEME, name);
      }
      this.currentlyUsed = name;
    } catch (error) {
      this.log.error('Theme not changed', error);
    }
  }
}

/** Start-up step. */
export function startTheme(): void {
  const [themes, hooks] = [service(ThemeDAO), service(HookService)];
  themes.loadSystemTheme();
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => themes.loadUserTheme());
}
