import { Component } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Color } from 'core/utils/Color';
import { ProgressBar } from 'core/utils/progress/ProgressBar';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';

@Component({
  selector: 'style-guide-info-boxes-view',
  imports: [HeaderTitleElement, IonContent, IonIcon, ProgressBar],
  templateUrl: './StyleGuideInfoBoxesView.html',
})
export class StyleGuideInfoBoxesController {
  readonly text = LoremIpsum;
  readonly colours = Object.values(Color);
}
