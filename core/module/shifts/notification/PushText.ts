/*
 * Renders one line of text in an info box. The subject is the translation key, and publisher and
 * amount go into the translation as its parameters.
 */
import { Component, Input, booleanAttribute } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { informationCircleOutline } from 'ionicons/icons';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

// The template asks for the icon by name, so it has to be registered before the first box is
// drawn.
addIcons({ informationCircleOutline });

/** What a push message says: who has done what. */
@Component({
  selector: 'push-text',
  imports: [IonIcon, TranslatePipe],
  template: `
    <div class="info-box" [class.flashes]="flashes">
      <ion-icon name="information-circle-outline" aria-hidden="true" />
      <span>{{ subject | translate: { publisher, amount } }}</span>
    </div>
  `,
  styles: `
    .flashes {
      animation: flash 500ms 2;
    }

    @keyframes flash {
      50% {
        background: var(--qlm-raised);
      }
    }
  `,
})
export class PushText {
  @Input({ required: true }) subject!: string;
  @Input({ required: true }) publisher!: string;
  /** Of the shifts that it is about. */
  @Input() amount = 1;
  /**
   * The transform lets a parent write the bare attribute to switch it on.
   */
  @Input({ transform: booleanAttribute }) flashes = false;
}
