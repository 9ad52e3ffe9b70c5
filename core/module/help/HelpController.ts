import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { bugOutline, informationCircleOutline, refreshOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { AppReset } from 'core/module/help/AppReset';
import { SupportInfo } from 'core/module/help/SupportInfo';
import { MenuItem, MenuList } from 'core/utils/lists/MenuList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

interface Help extends MenuItem {
  run: () => unknown;
}

/** Where somebody turns when the app does not work, also when he cannot even log in. */
@Component({
  selector: 'help-view',
  imports: [HeaderTitleElement, IonContent, MenuList, SupportInfo, TranslatePipe],
  templateUrl: './HelpView.html',
})
export class HelpController {
  private readonly reset = inject(AppReset);
  private readonly states = inject(StateService);
  readonly entries: readonly Help[] = [
    { label: 'GIVE_FEEDBACK', icon: bugOutline, run: () => this.states.go(State.HELP_FEEDBACK) },
    { label: 'RESET_APP', icon: refreshOutline, run: () => this.reset.ask() },
    { label: 'ABOUT', icon: informationCircleOutline, run: () => this.states.go(State.HELP_ABOUT) },
  ];
}
