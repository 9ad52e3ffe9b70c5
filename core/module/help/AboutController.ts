/*
 * Supplies the about page with the device, the maker and the year, and opens the maker's pages.
 * The maker comes from the configured stage, but the privacy address is a translated text, so it
 * can differ by language.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { shieldCheckmarkOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { Device } from 'core/utils/platform/Device';
import { translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ shieldCheckmarkOutline });

/** The clock of a phone may be years behind. */
const EARLIEST_YEAR = 2021;

/** Which app this is, on which phone, and who made it. */
@Component({
  selector: 'about-view',
  imports: [HeaderTitleElement, IonContent, IonIcon, TranslatePipe],
  templateUrl: './AboutView.html',
})
export class AboutController {
  readonly device = Device;
  readonly maker = inject(Config).stage.maker;
  /**
   * A clock set to 2019 gives 2021, one set to 2026 gives 2026.
   */
  readonly year = Math.max(EARLIEST_YEAR, new Date().getFullYear());
  private readonly browser = inject(InAppBrowser);

  openHomePage(): void {
    // The home page is optional; without one a tap does nothing.
    if (this.maker.homePage) this.browser.open(this.maker.homePage);
  }

  openPrivacyPage(): void {
    this.browser.open(translate('AGB_URL'));
  }
}
