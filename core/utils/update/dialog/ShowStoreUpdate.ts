/*
 * Tells in a modal which version is needed and opens the store page on a tap. The version comes
 * from the opener as `modal.p` and goes on to NewVersion, which sets the installed one beside it.
 * The modal stays open after the tap, since only the header's close event calls `modal.close`.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { NewVersion } from 'core/utils/update/dialog/NewVersion';
import { StorePage } from 'core/utils/update/StorePage';

/** Leads to the store that has the needed package. */
@Component({
  selector: 'show-store-update',
  imports: [IonButton, ModalHeader, NewVersion, TranslatePipe],
  template: `
    <modal-header title="UPDATE_DOWNLOADED" (close)="modal.close()" />
    <div class="screen">
      <new-version [version]="modal.p" />
      <p class="text">{{ 'NEW_APP_STORE_UPDATE' | translate }}</p>
      <ion-button class="full" (click)="showUpdate()">{{ 'SHOW_UPDATE' | translate }}</ion-button>
    </div>
  `,
  styles: `
    .text {
      margin: 0;
      text-align: center;
      white-space: pre-line;
    }
  `,
})
export class ShowStoreUpdate {
  /** The needed version. */
  readonly modal = inject<ModalHandle<string>>(ModalHandle);
  private readonly storePage = inject(StorePage);
  private readonly time = inject(Time);

  showUpdate(): void {
    // The store opens only when `tempLock` returns something falsy for this key, so that a double
    // tap does not open it twice.
    if (!this.time.tempLock('store_update')) this.storePage.open();
  }
}
