/*
 * Offers help with the tour map and a button for loading it again. The button closes the modal
 * with true, the header closes it without a value, and show() turns both into a plain boolean for
 * TourController, which does the reloading itself.
 */
import { Component, Injectable, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'tour-map-help',
  imports: [IonButton, ModalHeader, TranslatePipe],
  template: `<modal-header title="HELP" (close)="modal.close()" />
    <div class="screen">
      <section class="card"><p [innerHTML]="'TOUR_MAP_HELP' | translate"></p></section>
      <section class="card">
        <p>{{ 'TOUR_MAP_HELP_RELOAD' | translate }}</p>
        <ion-button class="full" (click)="modal.close(true)">
          {{ 'TOUR_MAP_HELP_RELOAD_BUTTON' | translate }}
        </ion-button>
      </section>
    </div>`,
})
class TourMapHelp {
  readonly modal = inject<ModalHandle<undefined, boolean>>(ModalHandle);
}

/** For whoever sees no map. */
@Injectable({ providedIn: 'root' })
export class TourMapHelpModal {
  private readonly modals = inject(ModalService);

  /** Tells whether the map is to be loaded anew. */
  async show(): Promise<boolean> {
    // Closing without a value gives undefined, which becomes false here. So only the button leads
    // to a reload, and callers need not tell undefined from false.
    return !!(await this.modals.ask<undefined, boolean>({
      component: TourMapHelp,
      name: 'TourMapHelpModal',
      fitContent: true,
    }));
  }
}
