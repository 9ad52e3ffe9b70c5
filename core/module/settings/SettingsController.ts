/*
 * Backs the settings screen: a menu of further screens, and the choice of language and theme. The
 * menu groups are fixed lists, picked once by platform. Language and theme are read from their
 * DAOs when the component is created, and each choice is saved at once, without a button to apply
 * it.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular';
import { bugOutline, cameraOutline, informationCircleOutline, volumeHighOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { SupportInfo } from 'core/module/help/SupportInfo';
import type { MenuEntry } from 'core/module/start/menu';
import { LanguageDAO } from 'core/utils/language/LanguageDAO';
import { MenuList } from 'core/utils/lists/MenuList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { Platform } from 'core/utils/platform/Platform';
import { Theme, ThemeName } from 'core/utils/theme/Theme';
import { ThemeDAO } from 'core/utils/theme/ThemeDAO';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const THIS_PHONE: readonly MenuEntry[] = [
  { label: 'CAMERA', screen: State.CAMERA_SETTINGS, icon: cameraOutline },
  { label: 'SOUND', screen: State.SOUND_SETTINGS, icon: volumeHighOutline },
];
/**
 * The one group that an iPhone shows. Screens in either group must belong to a session; the
 * settings test checks this with isLoggedIn.
 */
const THE_APP: readonly MenuEntry[] = [
  { label: 'GIVE_FEEDBACK', screen: State.FEEDBACK, icon: bugOutline },
  { label: 'ABOUT', screen: State.ABOUT, icon: informationCircleOutline },
];

/** How the logged-in user wants the app to be. */
@Component({
  selector: 'settings-view',
  imports: [FormsModule, HeaderTitleElement, IonContent, MenuList, SupportInfo, TranslatePipe],
  templateUrl: './SettingsView.html',
})
export class SettingsController {
  readonly themes = [
    { name: Theme.DARK, label: 'DARK_DESIGN' },
    { name: Theme.LIGHT, label: 'LIGHT_DESIGN' },
  ];
  /** An iPhone has its own settings for camera and sound. */
  readonly groups = inject(Platform).isIOS ? [THE_APP] : [THIS_PHONE, THE_APP];
  /**
   * Fields are initialised from top to bottom, so the DAOs must stand above languages, language
   * and theme, which read from them.
   */
  private readonly languageDAO = inject(LanguageDAO);
  private readonly states = inject(StateService);
  private readonly themeDAO = inject(ThemeDAO);
  readonly languages = Object.values(this.languageDAO.LANGUAGES);
  language = this.languageDAO.getUserLanguage();
  theme = this.themeDAO.getUserTheme();

  open({ screen }: MenuEntry): void {
    void this.states.go(screen);
  }

  /** Screens that are kept for the way back have some of their texts in the old language. */
  saveLanguage(name: string): void {
    // Clearing is started first but not waited for; the language is saved right away.
    void this.states.clearCache();
    this.languageDAO.saveUserLanguage(name);
  }

  saveTheme(name: ThemeName): void {
    // Unlike a change of language, this leaves the kept screens in the cache.
    this.themeDAO.saveUserTheme(name);
  }
}
