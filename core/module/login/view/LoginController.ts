import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { currentLanguage } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const LANGUAGE_NAMES = { de_de: 'GERMAN', en_us: 'ENGLISH', fr_fr: 'FRENCH', pl_pl: 'POLISH' };

/** The screen from which a guard logs in, by name and password or with the identity card. */
@Component({
  selector: 'login-view',
  imports: [FormsModule, IonButton, IonContent, IonIcon, TranslatePipe],
  templateUrl: './LoginView.html',
  styleUrl: './LoginView.scss',
})
export class LoginController {
  private readonly states = inject(StateService);
  credentials = { username: '', password: '' };

  get language(): string {
    return LANGUAGE_NAMES[currentLanguage()];
  }

  openHelp(): void {
    void this.states.go(State.HELP);
  }
}
