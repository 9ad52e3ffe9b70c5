/*
 * Gives its template the SimpleModal service, through which the sample modals are opened; the page
 * keeps no other state.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { SimpleModal } from 'core/utils/styleGuide/popup/SimpleModal';

@Component({
  selector: 'style-guide-popup-view',
  imports: [HeaderTitleElement, IonContent, IonIcon],
  templateUrl: './StyleGuidePopupView.html',
})
export class StyleGuidePopupController {
  readonly simpleModal = inject(SimpleModal);
}
