/*
 * Lists the ways to reach support, by mail and by phone, and passes both taps to InAppBrowser. The
 * mail address belongs to the maker in the configured stage, and its row is left out when there is
 * none. The phone row is always there, as its number is a translated text.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { callOutline, mailOutline } from 'ionicons/icons';
import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ callOutline, mailOutline });

/** Where users find people who help. */
@Component({
  selector: 'support-info',
  imports: [IonIcon, TranslatePipe],
  template: `
    <h2 class="section-title">{{ 'CONTACT_SUPPORT' | translate }}</h2>
    <ul class="list">
      @if (address) {
        <li>
          <button type="button" class="row" (click)="browser.mail(address)">
            <ion-icon name="mail-outline" aria-hidden="true" />
            <span class="row-text">{{ address }}</span>
          </button>
        </li>
      }
      <li>
        <button type="button" class="row" (click)="call()">
          <ion-icon name="call-outline" aria-hidden="true" />
          <span class="row-text">{{ 'SUPPORT_HOTLINE_READABLE' | translate }}</span>
        </button>
      </li>
    </ul>
  `,
  styles: '.list { margin-top: var(--qlm-space) }',
})
export class SupportInfo {
  readonly address = inject(Config).stage.maker.supportAddress;
  /**
   * Not private, because the template calls it directly to write a mail.
   */
  readonly browser = inject(InAppBrowser);

  call(): void {
    // The number dialled and the one displayed are separate translations, so a new hotline means
    // changing both.
    this.browser.call(translate('SUPPORT_HOTLINE'));
  }
}
