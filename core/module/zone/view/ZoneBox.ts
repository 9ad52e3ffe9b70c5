/*
 * Gives its template a site, the current user and the screen for the site's time, and opens the
 * site's address on a map once the user has confirmed.
 */
import { Component, Input, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { mapOutline } from 'ionicons/icons';
import { TimeTrackPreview } from 'core/module/timetrack/preview/TimeTrackPreview';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Zone } from 'core/module/zone/Zone';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { State } from 'core/utils/navigation/State';
import { PopupService } from 'core/utils/popup/PopupService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ mapOutline });

/** Which site it is, where, and the time that runs there. */
@Component({
  selector: 'zone-box',
  imports: [IonIcon, TimeTrackPreview, TranslatePipe],
  templateUrl: './ZoneBox.html',
  styleUrl: './ZoneBox.scss',
})
export class ZoneBox {
  @Input({ required: true }) zone!: Zone;
  readonly user = inject(UserDAO).getCurrent();
  readonly timeTrackScreen = State.ZONE_TIME_TRACK;
  private readonly browser = inject(InAppBrowser);
  private readonly popups = inject(PopupService);

  async startNavigation(): Promise<void> {
    // Taken before the question, so the address stays that of the site shown at the tap, even if
    // the input changes while the popup is open.
    const { zip, city, street } = this.zone;
    const isConfirmed = await this.popups.confirm({ titleI18n: 'OPEN_MAP', templateI18n: 'OPEN_ADDRESS_IN_MAP' });
    // Zip 123, city A and street B give "123 A, B"; without a zip it is "A, B", with no leading
    // space.
    if (isConfirmed) this.browser.openAddress(`${zip ? `${zip} ` : ''}${city}, ${street}`);
  }
}
