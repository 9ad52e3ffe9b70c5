import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { LoginService } from 'core/module/login/LoginService';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import type { Credentials } from 'core/module/user/Credentials';
import { UserDAO } from 'core/module/user/UserDAO';
import { UserSessionStorage } from 'core/module/user/UserSessionStorage';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Log } from 'core/utils/log/Log';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { NfcInfo } from 'core/utils/nfc/NfcInfo';
import { PopupService } from 'core/utils/popup/PopupService';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** A phone on the wall. It shows the time, and whoever holds his identity card to it clocks in or out. */
@Component({
  selector: 'time-clock-view',
  imports: [IonContent, IonIcon, NfcInfo, TranslatePipe],
  templateUrl: './TimeClockView.html',
  styleUrl: './TimeClockView.scss',
})
export class TimeClockController {
  date?: string;
  time?: string;
  private readonly animation = inject(AnimationService);
  private readonly hooks = inject(HookService);
  private readonly locker = inject(AsyncActionLocker);
  private readonly log = inject(Log);
  private readonly logins = inject(LoginService);
  private readonly popups = inject(PopupService);
  private readonly session = inject(UserSessionStorage);
  private readonly sessions = inject(SessionLoader);
  private readonly shifts = inject(ShiftDAO);
  private readonly states = inject(StateService);
  private readonly times = inject(WorkTimeTrackDAO);
  private readonly users = inject(UserDAO);
  private isLoggingIn = false;
  private deregister?: () => void;

  beforeEnter(): void {
    this.sessions.startAnew(); // nothing of the last one is left
    this.tick();
    const { NFC_SCAN, TICK } = this.hooks.HOOK;
    this.deregister = _.hooks([
      this.hooks.register(NFC_SCAN, (tagId: string) => void this.onCard({ tagId })),
      this.hooks.register(TICK, () => this.tick(), { foregroundOnly: true }),
    ]);
  }

  /** The end of the slide closes the wait popup, also for a card that was held to the phone meanwhile. */
  enter(): void {
    if (this.isLoggingIn) this.animation.startTransition();
  }

  beforeLeave(): void {
    this.deregister?.();
  }

  backToLogin(): void {
    void this.states.go(State.LOGIN, null, { goingBack: true });
  }

  private tick(): void {
    const now = Date.now();
    this.date = _.dateString(now);
    this.time = _.timeString(now);
  }

  private async onCard(card: Credentials): Promise<void> {
    if (this.isLoggingIn) return;
    this.isLoggingIn = true;
    this.popups.closeAll(); // it told the last one something
    try {
      const isLoggedIn = await this.locker.load((canceller) => this.logIn(card, canceller), {
        stopProgressOnSuccess: true,
      });
      // The last one may have gone just now.
      if (isLoggedIn) await this.states.go(State.TIME_CLOCK_CONTROLS, null, { fast: true });
    } catch (failure) {
      this.sessions.startAnew();
      this.logins.onLoginError(failure, card, { showConnectionProblems: true, offerOfflineMode: false });
    } finally {
      this.isLoggingIn = false;
    }
  }

  /** Only what the clock needs. Without the hooks of a login no alarm, scanner or notice begins for this user. */
  private async logIn(card: Credentials, canceller: Promise<void>): Promise<true> {
    await this.users.login(card, canceller);
    const user = await this.users.get(card, canceller);
    await this.times.assignToUser(user, canceller);
    void this.session.set(user);
    if (user.modules.roster) {
      await this.shifts.fetchMyShiftCases(canceller).catch((failure: unknown) => {
        // He wants no login any more.
        if (failure instanceof HTTPReject && failure.options?.canceled) throw failure;
        void this.log.error('Can not load shifts', failure);
      });
    }
    return true;
  }
}
