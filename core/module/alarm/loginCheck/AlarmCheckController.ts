import { NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { IonButton, IonContent, IonIcon, IonSpinner } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { checkmarkCircle, closeCircle } from 'ionicons/icons';
import { AlarmDAO } from 'core/module/alarm/AlarmDAO';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { AlarmButtonService } from 'core/module/alarm/manualAlarm/AlarmButtonService';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { LoginService } from 'core/module/login/LoginService';
import { NotificationDAO } from 'core/module/notifications/NotificationDAO';
import { AudioService } from 'core/utils/audio/AudioService';
import { BackButtonService } from 'core/utils/BackButtonService';
import { BootstrapPlugin } from 'core/utils/bootstrap/setup/BootstrapPlugin';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { HookService } from 'core/utils/HookService';
import { StateService } from 'core/utils/navigation/StateService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { PollNotificationService } from 'core/utils/realTime/PollNotificationService';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import type { HardwareUpdate } from 'core/utils/status/HardwareWatcher';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import type { ServerEvent } from 'core/utils/tokens/SERVER_EVENTS';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ checkmarkCircle, closeCircle });

const ACTIVITY_INTERVAL_MS = 10_000;
/** Whoever has not touched the phone for so long has left it, or lies beside it: the server's alarm takes its course. */
const ATTENDED_MS = 10 * 60_000;
const LONG_VIBRATION_MS = 1000;
const SIREN_MS = 6000;
const HEARD_AFTER_MS = 3000;
const SIREN = { keepAtMax: true, maxVolume: 80 };
const SEND_AGAIN_AFTER_MS = 5000;

/** Before his shift a lone worker tries out all that an alarm needs: position, red key, siren, control centre. */
@Component({
  selector: 'alarm-check-view',
  imports: [
    BootstrapPlugin,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonIcon,
    IonSpinner,
    NgTemplateOutlet,
    TranslatePipe,
  ],
  templateUrl: './AlarmCheckView.html',
  styleUrl: './AlarmCheckView.scss',
})
export class AlarmCheckController {
  readonly oAlarmProfile: AlarmProfile | undefined = inject(DeviceDAO).getSettings()?.alarmprofile;
  readonly location = inject(HardwareStatus).location;
  readonly dependencies = inject(LocationService).getDependencies();
  testAlarmSent = false;
  /** The siren has sounded for long enough to be judged. */
  soundPlayed = false;
  soundAudible = false;
  soundLooping = false;
  alarmButtonActive = false;
  watcherResponded = false;
  expandGpsDetails = true;
  expandAlarmButtonDetails = false;
  expandVolumeDetails = false;
  expandWatcherDetails = false;

  private readonly alarms = inject(AlarmDAO);
  private readonly audio = inject(AudioService);
  private readonly backButton = inject(BackButtonService);
  private readonly hooks = inject(HookService);
  private readonly notifications = inject(NotificationDAO);
  private readonly poll = inject(PollNotificationService);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);
  /** The steps after the position; who folds its card meanwhile still gets them. */
  private hasGoneOn = false;
  private cleanup: (() => void)[] = [];
  private timers: ReturnType<typeof setTimeout>[] = [];
  private isDone = false;
  /** By the clock of `performance`. */
  private touchedAt = -Infinity;

  beforeEnter(): void {
    const { RESUME_NOTIFICATIONS, HARDWARE_UPDATE, RESET_APP, SCREEN_TOUCHED, BUTTON_PRESS } = this.hooks.HOOK;
    this.backButton.setListener(() => this.logout());
    // The server counts already, and must not take the test for an accident.
    this.hooks.execute(RESUME_NOTIFICATIONS);
    // An app that has started anew by itself comes back here without a direction, and nobody has touched it.
    if (this.states.direction) this.noteTouch();
    const activity = setInterval(() => this.reportActivity(), ACTIVITY_INTERVAL_MS);
    this.cleanup = [
      () => clearInterval(activity),
      () => this.backButton.unSetListener(),
      this.hooks.register(SCREEN_TOUCHED, () => this.noteTouch()),
      this.hooks.register(BUTTON_PRESS, () => this.noteTouch()),
      this.hooks.register(
        HARDWARE_UPDATE,
        ({ type }: HardwareUpdate) => type === 'location.ready' && this.onLocation(),
      ),
      this.hooks.register(RESET_APP, () => this.end()),
    ];
    if (this.oAlarmProfile?.alertButton) this.bindKey();
    this.onLocation();
  }

  beforeLeave(): void {
    this.end();
  }

  logout(): void {
    void service(LogoutSyncPrompt).logout();
  }

  userConfirmedSound(): void {
    this.collapseAll();
    this.soundPlayed = false;
    this.soundAudible = this.expandWatcherDetails = this.testAlarmSent = true;
    this.vibration.vibrate();
    this.cleanup.push(this.hooks.register(this.hooks.HOOK.API_EVENT, (events: ServerEvent[]) => this.hear(events)));
    this.poll.start(['alarm']);
    void this.sendTestAlarm();
  }

  private noteTouch(): void {
    this.touchedAt = performance.now();
  }

  private reportActivity(): void {
    if (performance.now() - this.touchedAt > ATTENDED_MS) return;
    this.notifications.broadcastActivity().catch(() => undefined); // the next one follows
  }

  private bindKey(): void {
    const key = service(AlarmButtonService);
    key.init().catch(() => undefined); // without the key the test can't be passed, and the screen says so
    key.bind(() => {
      this.noteTouch();
      this.collapseAll();
      this.alarmButtonActive = true;
      this.vibration.vibrate(LONG_VIBRATION_MS);
      this.playSiren();
      this.goOn();
    });
    this.cleanup.push(() => key.unbind());
  }

  private onLocation(): void {
    if (this.location.ready && (this.expandGpsDetails || !this.hasGoneOn)) {
      this.hasGoneOn = true;
      this.collapseAll();
      this.expandAlarmButtonDetails = true;
      if (!this.oAlarmProfile?.alertButton) {
        this.vibration.vibrate(LONG_VIBRATION_MS);
        this.playSiren();
      }
    }
    this.goOn();
  }

  private playSiren(): void {
    this.hasGoneOn = true;
    for (const timer of this.timers) clearTimeout(timer);
    void this.audio.loop(this.audio.SOUNDS.ALARM, SIREN);
    this.collapseAll();
    this.expandVolumeDetails = this.soundLooping = true;
    this.timers = [
      setTimeout(() => {
        this.soundLooping = false;
        this.soundPlayed = !this.soundAudible;
      }, HEARD_AFTER_MS),
      setTimeout(() => this.audio.stop(), SIREN_MS),
    ];
  }

  /** Until it gets through: without it the control centre has nothing to confirm. */
  private async sendTestAlarm(): Promise<void> {
    while (!this.isDone) {
      try {
        return void (await this.alarms.reportTestAlarm());
      } catch {
        if (!this.isDone) this.toasts.showShortToast('NO_CONNECTION');
        await this.time.delay(SEND_AGAIN_AFTER_MS);
      }
    }
  }

  private hear(events: ServerEvent[]): void {
    if (!events.some(({ event }) => event === 'alarm:confirmed')) return;
    this.watcherResponded = true;
    this.collapseAll();
    this.goOn();
  }

  private goOn(): void {
    const hasKey = this.alarmButtonActive || !this.oAlarmProfile?.alertButton;
    if (this.isDone || !(this.location.ready && this.soundAudible && hasKey && this.watcherResponded)) return;
    // First: what the shift needs begins with the next screen, such as the poll for all events.
    this.end();
    this.toasts.showLongToast('ALARM_CHECK_SUCCESS_DETAIL');
    void service(LoginService).goOnAfterAlarmTest();
  }

  private end(): void {
    this.isDone = true;
    for (const step of this.cleanup.splice(0)) step();
    for (const timer of this.timers) clearTimeout(timer);
    this.audio.stop(this.audio.SOUNDS.ALARM);
    if (this.testAlarmSent) this.poll.stop();
    this.testAlarmSent = false;
  }

  private collapseAll(): void {
    this.expandGpsDetails = this.expandAlarmButtonDetails = false;
    this.expandVolumeDetails = this.expandWatcherDetails = false;
  }
}
