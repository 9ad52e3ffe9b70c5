/*
 * Builds the help menu, in which each entry carries the function that it runs. Feedback and about
 * lead to other screens, the reset is handed to AppReset, and the update is confirmed and started
 * here.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { bugOutline, downloadOutline, informationCircleOutline, refreshOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { AppReset } from 'core/module/help/AppReset';
import { SupportInfo } from 'core/module/help/SupportInfo';
import { Log } from 'core/utils/log/Log';
import { MenuItem, MenuList } from 'core/utils/lists/MenuList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';

/**
 * Keeps the action beside label and icon, so that a new entry needs a change in one place only.
 */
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
  private readonly log = inject(Log);
  private readonly packages = inject(ApkUpdateLoader);
  private readonly popups = inject(PopupService);
  private readonly reset = inject(AppReset);
  private readonly states = inject(StateService);
  /**
   * Fields are initialised from top to bottom, and this one calls `packages` at once, so that
   * service has to be declared above it. Whether the update is offered is settled here, when the
   * component is created, and not checked again later. The other services are used only when an
   * entry runs.
   */
  readonly entries: readonly Help[] = [
    { label: 'GIVE_FEEDBACK', icon: bugOutline, run: () => this.states.go(State.HELP_FEEDBACK) },
    { label: 'RESET_APP', icon: refreshOutline, run: () => this.reset.ask() },
    // A package from a store is renewed there.
    ...(this.packages.pluginInstalled()
      ? [{ label: 'UPDATE_APP', icon: downloadOutline, run: () => this.updateApk() }]
      : []),
    { label: 'ABOUT', icon: informationCircleOutline, run: () => this.states.go(State.HELP_ABOUT) },
  ];

  private async updateApk(): Promise<void> {
    const isConfirmed = await this.popups.confirm({
      ignoreNewOnSamePriority: true, // two quick taps
      titleI18n: 'WARNING',
      templateI18n: 'UPDATE_HINT',
    });
    if (!isConfirmed) return;
    // The log entry is not awaited, so the download does not depend on its being written.
    void this.log.file.quiet('Downloading apk');
    this.packages.download();
  }
}
