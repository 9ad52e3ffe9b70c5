import { Component } from '@angular/core';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';

@Component({
  selector: 'style-guide-cards-view',
  imports: [HeaderTitleElement, IonButton, IonContent, IonIcon],
  templateUrl: './StyleGuideCardsView.html',
})
export class StyleGuideCardsView {
  readonly text = LoremIpsum;
}
