/*
 * Sets up the app for a phone that raises alarms for its user. Its start-up steps put the audio,
 * network, hardware and alarm services before those of the base class and the load hook last. A
 * listener for screen changes keeps the controller of the alarm check while that screen is shown,
 * and this field decides whether the user who is logged in counts as on duty.
 */
import { awake } from 'phone/bridge/page';
import { startAlarms } from 'core/module/alarm/AlarmManager';
import { AlarmCheckController } from 'core/module/alarm/loginCheck/AlarmCheckController';
import { LoginSequence } from 'core/module/login/LoginSequence';
import { LoginService } from 'core/module/login/LoginService';
import { startNoticesToServer, startServerEvents } from 'core/module/notifications/serverNotices';
import { UserDAO } from 'core/module/user/UserDAO';
import { startAudio } from 'core/utils/audio/AudioService';
import { startClickDetection } from 'core/utils/ClickDetection';
import { Hook } from 'core/utils/Hook';
import { startNetwork } from 'core/utils/network/NetworkService';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { startBackgroundMode } from 'core/utils/phone/BackgroundModeService';
import { startHardwareWatcher } from 'core/utils/status/HardwareWatcher';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { phoneIsReady } from 'core/utils/testing/fakePhone';
import { restartHeartbeatOnReset } from 'core/utils/timer/NativeTimerService';
import { credentialsOf, onScreen, ShiftApp } from 'tests/randomShifts/ShiftApp';

/** On a phone that watches over lone workers. */
export class LoneApp extends ShiftApp {
  /** The screen on which its user tries out his alarm, while it is shown. */
  declare alarmTest?: AlarmCheckController;

  /** Whom the phone shows as its user. */
  get guard(): string | undefined {
    // The end of the app is asked first, so that the services of a killed app are left alone.
    if (this.gone.aborted || !this.get(StateService).isLoggedIn()) return undefined;
    return this.get(UserDAO).getCurrent()?.username;
  }

  /** Whom it watches over: whoever still tries out his alarm is not at work yet. */
  get onDuty(): string | undefined {
    return this.alarmTest ? undefined : this.guard;
  }

  override async logIn(username: string): Promise<void> {
    // It never settles, so nothing that waits for it in the login sequence can happen. If the
    // login or the redirect rejects, noteUser is not reached.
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

  /** Nothing reaches an app that sleeps. */
  override async whileAlive(): Promise<void> {
    // The wait comes before that of the base class, which so starts from the state after the
    // sleep.
    await new Promise<void>((resolve) => awake.pass(resolve));
    return super.whileAlive();
  }

  protected override steps(): (() => void)[] {
    const core = [startAudio, startBackgroundMode, startClickDetection, startNetwork, startHardwareWatcher];
    const alarms = [startAlarms, startServerEvents, startNoticesToServer, () => this.showAlarmTest()];
    const load = () => this.execute(Hook.APP_LOADED);
    return [...core, ...alarms, ...super.steps(), restartHeartbeatOnReset, phoneIsReady, load];
  }

  /**
   * On a change of screen the old controller leaves before the field is set anew. From ALARM_CHECK
   * to another screen, beforeLeave runs, the field becomes undefined and onDuty gives the guard
   * again.
   */
  private showAlarmTest(): void {
    this.get(Screens).success.subscribe(({ to }) => {
      this.alarmTest?.beforeLeave();
      this.alarmTest = to.name === State.ALARM_CHECK ? onScreen(this, AlarmCheckController) : undefined;
      this.alarmTest?.beforeEnter();
    });
  }
}
