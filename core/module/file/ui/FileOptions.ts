/*
 * Shows the menu of one file and calls the function behind the tapped row. What the rows do is
 * given by whoever opens the menu; isInCache decides here whether removing the copy or loading one
 * is offered.
 */
import { Component, Input, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cloudDownloadOutline, openOutline, trashOutline } from 'ionicons/icons';
import { PopoverService } from 'core/utils/popover/PopoverService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cloudDownloadOutline, openOutline, trashOutline });

/** What can be done with a file. */
@Component({
  selector: 'file-options',
  imports: [IonIcon, TranslatePipe],
  template: `
    <button type="button" class="row" (click)="choose(open)">
      <ion-icon name="open-outline" aria-hidden="true" />
      {{ 'OPEN_FILE' | translate }}
    </button>
    @if (isInCache) {
      <button type="button" class="row" (click)="choose(remove)">
        <ion-icon name="trash-outline" aria-hidden="true" />
        {{ 'REMOVE_FILE_FROM_CACHE' | translate }}
      </button>
    } @else {
      <button type="button" class="row" (click)="choose(keep)">
        <ion-icon name="cloud-download-outline" aria-hidden="true" />
        {{ 'DOWNLOAD_TO_CACHE' | translate }}
      </button>
    }
  `,
})
export class FileOptions {
  @Input({ required: true }) isInCache!: boolean;
  @Input({ required: true }) open!: () => unknown;
  @Input({ required: true }) keep!: () => unknown;
  @Input({ required: true }) remove!: () => unknown;
  private readonly popovers = inject(PopoverService);

  choose(action: () => unknown): void {
    // The menu goes first, so that it does not lie over what the action shows. The action is
    // called without a receiver and is not awaited: it has to bring its own this and deal with its
    // own failures.
    this.popovers.remove();
    action();
  }
}
