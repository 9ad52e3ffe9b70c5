/*
 * While the screen is open, tag reads are recorded as scans and a timer keeps trying to reach the
 * server. Each attempt does one of two things: it logs in as long as nobody is, and afterwards it
 * uploads what `OfflineScans` holds. The scans and their upload live in that shared service and
 * outlast the screen, whereas the login attempt is cancelled on leaving. Once the screen has been
 * left, this instance makes no further attempts.
 */
import { Component, OnDestroy, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton, IonContent, IonIcon, IonSpinner } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline, closeCircleOutline, cloudOutline, radioOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { LoginService } from 'core/module/login/LoginService';
import { OfflineScans } from 'core/module/offlineMode/OfflineScans';
import type { Credentials } from 'core/module/user/Credentials';
import { UserDAO } from 'core/module/user/UserDAO';
import { DateAndTimePipe } from 'core/utils/filters/DateAndTimePipe';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({ checkmarkCircleOutline, closeCircleOutline, cloudOutline, radioOutline });

const CHECK_INTERVAL_IN_SECONDS = 5;
const PAUSE_AFTER_ATTEMPT_MS = 1000;

/** Proves rounds while nobody can log in, and logs in as soon as that works. */
@Component({
  selector: 'offline-mode-view',
  imports: [
    DateAndTimePipe,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonIcon,
    IonSpinner,
    TextTruncate,
    TranslatePipe,
  ],
  templateUrl: './OfflineModeView.html',
  styleUrl: './OfflineModeView.scss',
})
export class OfflineModeController implements OnDestroy {
  readonly scans = inject(OfflineScans);
  isAttempting = false;
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly loginService = inject(LoginService);
  private readonly users = inject(UserDAO);
  /** In memory only, and nowhere else. */
  private readonly credentials = readCredentials(inject(StateService).getParams<{ user?: Credentials | null }>());
  /** Whoever comes with credentials is not the user that a half-finished login has left. */
  private isLoggedIn = !this.credentials.given && !!this.users.getCurrent();
  /**
   * Set by `stop` and never reset. It blocks new attempts and also tells a login still being
   * awaited that its result no longer counts.
   */
  private hasLeft = false;
  private cancelLogin?: () => void;
  /**
   * Undo steps of the two hook registrations, run once by `stop`.
   */
  private readonly clean: (() => void)[];

  constructor() {
    const changes = inject(Screens).start.pipe(takeUntilDestroyed());
    changes.subscribe(({ direction }) => direction === 'back' && this.turnBack());
    this.scans.open();
    const { TICK, NFC_SCAN } = this.hooks.HOOK;
    this.clean = [
      this.hooks.register(TICK, (count?: number) => {
        // Counts 0, 5 and 10 start an attempt, 7 does not. `attempt` itself turns away a tick that
        // comes while another attempt is running.
        if (count !== undefined && count % CHECK_INTERVAL_IN_SECONDS === 0) void this.attempt();
      }),
      this.hooks.register(NFC_SCAN, (tagId?: string) => tagId && this.scans.record(tagId)),
    ];
  }

  get isSynced(): boolean {
    return this.isLoggedIn && this.scans.areDone;
  }

  /** A scan that the server keeps failing on must lock nobody out. */
  get mayGoOn(): boolean {
    // With one scan refused as not found and another that keeps failing, `areDone` stays false,
    // yet `isStuck` lets a logged-in user continue. The failing scan remains in storage.
    return this.isSynced || (this.isLoggedIn && this.scans.isStuck);
  }

  afterEnter(): void {
    void this.attempt();
  }

  beforeLeave(): void {
    this.stop();
  }

  ngOnDestroy(): void {
    this.stop();
  }

  goOn(): void {
    void this.loginService.redirectToLoginScreen({ withUnsentScans: true });
  }

  private async attempt(): Promise<void> {
    if (this.isAttempting || this.isSynced || this.hasLeft) return;
    this.isAttempting = true;
    try {
      // This promise never resolves, so nothing here can cancel the upload: leaving the screen
      // lets the pass run to its end.
      if (this.isLoggedIn) await this.scans.upload(new Promise(() => undefined));
      else await this.login();
    } catch (error) {
      this.log.warn('The offline mode goes on', error);
    }
    // Reached after success and failure alike, since the catch swallows the error. The flag is
    // held for one more second, and a tick within it is ignored.
    setTimeout(() => (this.isAttempting = false), PAUSE_AFTER_ATTEMPT_MS);
  }

  private async login(): Promise<void> {
    const { user } = this.credentials;
    // Without usable credentials the attempt ends quietly and is repeated on later ticks; scans
    // are recorded all the same.
    if (!user) return;
    const before = this.users.getCurrent();
    // The executor runs at once, so `cancelLogin` is in place before the login request starts.
    const canceller = new Promise<void>((resolve) => (this.cancelLogin = resolve));
    await this.loginService.login(user, { canceller, redirectToLoginView: true });
    const current = this.users.getCurrent();
    // A login may end without an error and still log nobody in. The user object is therefore
    // compared by identity with the one from before, and only a new one counts.
    if (this.hasLeft || !current || current === before) return; // too old an app logs nobody in
    this.isLoggedIn = true;
    // With no scans listed or still fresh there is nothing to show or send. Otherwise the screen
    // stays, and the next attempt uploads, because `isLoggedIn` is now true.
    if (this.scans.areDone && !this.scans.list.length) await this.loginService.redirectToLoginScreen();
  }

  /** A login that is under way must not go on below the login screen. */
  private turnBack(): void {
    // Stopping comes first, so that the pending login is cancelled and `hasLeft` is set before the
    // session ends.
    this.stop();
    if (!this.isLoggedIn) this.users.endSession();
  }

  private stop(): void {
    this.hasLeft = true;
    this.cancelLogin?.();
    // `splice(0)` empties the array while handing out its steps, so a second call, from leaving
    // and then from destruction, unregisters nothing twice.
    for (const step of this.clean.splice(0)) step();
  }
}

/** After a restart of the app, or from the maintenance notice, nothing is left to log in with. */
function readCredentials({ user }: { user?: Credentials | null }): { given: boolean; user?: Credentials } {
  // A user with neither password nor tag gives `{ given: true, user: undefined }`: no login is
  // tried, but a user left in the session is not taken for this one either.
  return { given: !!user, user: user?.password || user?.tagId ? user : undefined };
}
