/*
 * Hands its template one contact, which comes in as the popup's parameter, and a list of those
 * phone numbers that are filled in, each with its icon.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { callOutline, mailOutline, phonePortraitOutline } from 'ionicons/icons';
import type { Contact } from 'core/module/zone/Contact';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ callOutline, mailOutline, phonePortraitOutline });

/** How to reach somebody who is responsible for a site. */
@Component({
  selector: 'contacts-popup',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './ContactsPopup.html',
})
export class ContactsPopup {
  readonly contact = inject<PopupHandle<Contact>>(PopupHandle).p;
  /**
   * Reads contact, so it has to stay below that field. With phone1 and mobile set and phone2
   * empty, two entries remain, phone1 first.
   */
  readonly numbers = [
    { icon: 'call-outline', number: this.contact.phone1 },
    { icon: 'call-outline', number: this.contact.phone2 },
    { icon: 'phone-portrait-outline', number: this.contact.mobile },
  ].filter(({ number }) => number);
  readonly browser = inject(InAppBrowser);
}
