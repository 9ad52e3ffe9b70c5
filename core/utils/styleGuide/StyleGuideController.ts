/*
 * Lists the pages of the style guide and opens the one that is chosen. Each entry pairs a label
 * with a navigation state, and open hands such a state to the StateService.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { State, StateName } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';

/** Shows what the screens of the app are made of. */
@Component({
  selector: 'style-guide-view',
  imports: [HeaderTitleElement, IonContent, IonIcon],
  templateUrl: './StyleGuideView.html',
})
export class StyleGuideController {
  readonly entries: { name: string; state: StateName }[] = [
    { name: 'Formulare', state: State.STYLE_GUIDE_FORM },
    { name: 'Listen', state: State.STYLE_GUIDE_LIST },
    { name: 'Popups', state: State.STYLE_GUIDE_POPUP },
    { name: 'Karten', state: State.STYLE_GUIDE_CARDS },
    { name: 'Tabs', state: State.STYLE_GUIDE_TABS },
    { name: 'Buttons', state: State.STYLE_GUIDE_BUTTONS },
    { name: 'Infos', state: State.STYLE_GUIDE_INFO_BOXES },
  ];
  private readonly states = inject(StateService);

  /**
   * Does not wait: void discards what go returns, so the caller cannot tell from here whether or
   * when the navigation has ended.
   */
  open(state: StateName): void {
    void this.states.go(state);
  }
}
