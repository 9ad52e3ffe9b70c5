/*
 * Offers the ways on while the server is under maintenance: its status page, the offline mode, or
 * simply closing the popup. The popup handle and the status address are taken when the notice is
 * created, and the template works directly on both. Going offline hands the current user to
 * `LogoutSyncPrompt`, which ends the session and leads to the offline state.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { State } from 'core/utils/navigation/State';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { service } from 'core/utils/service';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What a user can do while the server is being worked on. */
@Component({
  selector: 'maintenance-notice',
  imports: [IonButton, TranslatePipe],
  template: `
    <p [innerHTML]="'MAINTENANCE_RESPONSE_ERROR' | translate"></p>
    <div class="buttons">
      @if (statusPage) {
        <ion-button class="quiet full" (click)="openStatus()">{{ 'STATUS_PAGE' | translate }}</ion-button>
      }
      <ion-button class="quiet full" (click)="offlineMode()">{{ 'SWITCH_TO_OFFLINE_MODE' | translate }}</ion-button>
      <ion-button class="full" (click)="popup.close()">{{ 'CLOSE' | translate }}</ion-button>
    </div>
  `,
})
export class MaintenanceNotice {
  readonly popup = inject(PopupHandle);
  /**
   * Where the stage has no address, the template leaves out the button for it.
   */
  readonly statusPage = inject(Config).stage.statusPageUrl;
  private readonly browser = inject(InAppBrowser);

  openStatus(): void {
    this.browser.openInExternalBrowser(this.statusPage!);
  }

  /** The session ends without a logout: the server could not take it. */
  offlineMode(): void {
    const user = service(CURRENT_USER).getCurrent();
    service(LogoutSyncPrompt).invalidateSession(State.OFFLINE_MODE, { user });
  }
}
