import type { Provider } from '@angular/core';
import { startAlarms } from 'core/module/alarm/AlarmManager';
import { LoginSequence } from 'core/module/login/LoginSequence';
import { LoginService } from 'core/module/login/LoginService';
import { startNoticesToServer, startServerEvents } from 'core/module/notifications/serverNotices';
import { UserDAO } from 'core/module/user/UserDAO';
import { startAudio } from 'core/utils/audio/AudioService';
import { startClickDetection } from 'core/utils/ClickDetection';
import { startNetwork } from 'core/utils/network/NetworkService';
import { StateService } from 'core/utils/navigation/StateService';
import { startBackgroundMode } from 'core/utils/phone/BackgroundModeService';
import { PopupService } from 'core/utils/popup/PopupService';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { phoneIsReady } from 'core/utils/testing/fakePhone';
import { restartHeartbeatOnReset } from 'core/utils/timer/NativeTimerService';
import { credentialsOf, ShiftApp } from 'tests/randomShifts/ShiftApp';

/** On a phone that watches over lone workers. */
export class LoneApp extends ShiftApp {
  /** Whom the phone shows to be at work. */
  get onDuty(): string | undefined {
    if (this.gone.aborted || !this.get(StateService).isLoggedIn()) return undefined;
    return this.get(UserDAO).getCurrent()?.username;
  }

  override async logIn(username: string): Promise<void> {
    const never = new Promise(() => undefined);
    await this.get(LoginSequence).run(credentialsOf(username), never);
    await this.get(LoginService).redirectToLoginScreen();
    this.noteUser();
  }

  /** Who is protected waits until the server knows. */
  async logOutProperly(): Promise<void> {
    await this.get(LogoutSyncPrompt).logout();
    this.noteUser();
  }

  protected override features(): Provider[] {
    return [...super.features(), { provide: PopupService, useClass: PopupService }];
  }

  protected override steps(): (() => void)[] {
    const core = [startAudio, startBackgroundMode, startClickDetection, startNetwork];
    const alarms = [startAlarms, startServerEvents, startNoticesToServer];
    return [...core, ...alarms, ...super.steps(), restartHeartbeatOnReset, phoneIsReady];
  }
}
