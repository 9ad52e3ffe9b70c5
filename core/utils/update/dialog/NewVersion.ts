/*
 * Shows the version of the installed package, an arrow and the version that the update leads to.
 * The dialog around it passes the target, while the installed one comes from VersionService.
 */
import { Component, Input, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { arrowForward } from 'ionicons/icons';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { VersionService } from 'core/utils/update/VersionService';

// `ion-icon` finds `arrow-forward` by its name only after this registration, which runs once when
// the module loads.
addIcons({ arrowForward });

/** From which installed version to which one an update leads. */
@Component({
  selector: 'new-version',
  imports: [IonIcon, TranslatePipe],
  template: `
    <span>{{ 'INSTALL_NEEDED' | translate }}</span>
    <span class="versions">
      {{ installed }}
      <ion-icon name="arrow-forward" aria-hidden="true" />
      <strong>{{ version }}</strong>
    </span>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--qlm-gap);
    }

    .versions {
      display: flex;
      align-items: center;
      gap: 12px;
      font-size: 1.5rem;
    }
  `,
})
export class NewVersion {
  @Input({ required: true }) version = '';
  /**
   * Read once at creation: a later `refresh` does not show here, and the place stays blank if no
   * version was known yet.
   */
  readonly installed = inject(VersionService).baseVersion;
}
