import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { callOutline, mailOutline, phonePortraitOutline } from 'ionicons/icons';
import type { Contact } from 'core/module/zone/Contact';
import { HookService } from 'core/utils/HookService';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ callOutline, mailOutline, phonePortraitOutline });

const MAIL_APP_MS = 1000;

/** How to reach somebody who is responsible for a site. */
@Component({
  selector: 'contacts-popup',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './ContactsPopup.html',
})
export class ContactsPopup {
  readonly contact = inject<PopupHandle<Contact>>(PopupHandle).p;
  readonly numbers = [
    { icon: 'call-outline', number: this.contact.phone1 },
    { icon: 'call-outline', number: this.contact.phone2 },
    { icon: 'phone-portrait-outline', number: this.contact.mobile },
  ].filter(({ number }) => number);
  private readonly browser = inject(InAppBrowser);
  private readonly hooks = inject(HookService);
  private readonly toasts = inject(ToastService);

  call(number: string): void {
    this.browser.call(number);
  }

  /** Only the app that opens tells that there is one. */
  mail(address: string): void {
    const watch = setTimeout(() => {
      stop();
      this.toasts.showLongToast('NO_EMAIL_APP');
    }, MAIL_APP_MS);
    const stop = this.hooks.register(this.hooks.HOOK.APP_PAUSED, () => {
      clearTimeout(watch);
      stop();
    });
    this.browser.mail(address);
  }
}
