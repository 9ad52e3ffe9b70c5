import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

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
  language = 'ENGLISH';

  openHelp(): void {
    void this.states.go(State.HELP);
  }
}
