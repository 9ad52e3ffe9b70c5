import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** In the place of the app, in every tab but the first. */
@Component({
  selector: 'bootstrap',
  imports: [IonButton, TranslatePipe],
  template: `
    <main class="screen">
      <img src="assets/img/icon.svg" alt="Quillmaren" width="80" height="80" />
      <p>{{ 'APP_ALREADY_OPEN' | translate }}</p>
      <ion-button class="full" (click)="tryAgain()">{{ 'CONTINUE' | translate }}</ion-button>
    </main>
  `,
  styles: `
    main {
      justify-content: center;
      max-width: 400px;
      gap: 24px;
    }

    img {
      align-self: center;
    }
  `,
})
export class AlreadyOpen {
  tryAgain(): void {
    location.reload();
  }
}
