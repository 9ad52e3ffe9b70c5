import { Component } from '@angular/core';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cameraOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';

addIcons({ cameraOutline });

@Component({
  selector: 'style-guide-buttons-view',
  imports: [HeaderTitleElement, IonButton, IonContent, IonIcon],
  templateUrl: './StyleGuideButtonsView.html',
})
export class StyleGuideButtonsController {
  readonly colours = [
    'light',
    'stable',
    'positive',
    'calm',
    'balanced',
    'energized',
    'assertive',
    'royal',
    'dark',
  ] as const;
}
