/*
 * Collects credentials from the form, the configuration or a card and hands them to the login
 * service. Hooks for cards and the back button are registered in beforeEnter and given back in
 * beforeLeave, so they live as long as the screen does. In between, enter marks the end of the
 * slide: a card read before it is kept and used then, a later one logs in at once. The screen
 * itself handles no failures of a login.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonIcon, IonSpinner } from '@ionic/angular';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { BuildInfo } from 'core/module/login/view/BuildInfo';
import { ExitRule } from 'core/module/login/view/ExitRule';
import { LoginService } from 'core/module/login/LoginService';
import { SessionOwner } from 'core/module/login/SessionOwner';
import { TimeClockStorage } from 'core/module/timeclock/TimeClockStorage';
import { Credentials } from 'core/module/user/Credentials';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectServiceModal } from 'core/utils/forms/select/SelectServiceModal';
import { HookService } from 'core/utils/HookService';
import { LanguageDAO } from 'core/utils/language/LanguageDAO';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { NfcInfo } from 'core/utils/nfc/NfcInfo';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { UpdateManager } from 'core/utils/update/UpdateManager';

/** The screen from which a guard logs in, by name and password or with the identity card. */
@Component({
  selector: 'login-view',
  imports: [BuildInfo, FormsModule, IonButton, IonContent, IonIcon, IonSpinner, NfcInfo, TranslatePipe],
  templateUrl: './LoginView.html',
  styleUrl: './LoginView.scss',
})
export class LoginController {
  credentials: Credentials = { username: '', password: '' };
  readonly nfc = inject(HardwareStatus).nfc;
  readonly restore = inject(SessionLoader);
  readonly updates = inject(UpdateManager);
  readonly isDeveloper = inject(Config).stage.debug;
  private readonly animation = inject(AnimationService);
  private readonly config = inject(Config);
  private readonly debugStorage = inject(DebugStorage);
  private readonly exit = inject(ExitRule);
  private readonly hooks = inject(HookService);
  private readonly languages = inject(LanguageDAO);
  private readonly logins = inject(LoginService);
  private readonly owner = inject(SessionOwner);
  private readonly select = inject(SelectServiceModal);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  /**
   * Field initialisers run from top to bottom, so this has to stay below the injected languages.
   */
  language = this.languages.getSystemLanguage();
  readonly hasTimeClock = inject(TimeClockStorage).isEnabled();
  /**
   * Set by beforeEnter; takes back both hooks in one call.
   */
  private deregister?: () => void;
  private isSlidingIn = true;
  /** Held to the phone meanwhile. */
  private earlyCard?: Credentials;

  beforeEnter(): void {
    void this.states.clearCache();
    this.animation.stopTransition();
    this.languages.loadSystemLanguage();
    const { username } = this.states.getParams<{ username?: string | null }>();
    const { name, pass } = this.config.stage.dev.mock.user;
    // A name handed over by the previous screen wins and comes with an empty password. Otherwise
    // the configured user is filled in, and without one both fields are empty strings.
    this.credentials = username ? { username, password: '' } : { username: name ?? '', password: pass ?? '' };
    // Only for a configured name that has no password yet. It gets this very object, which is
    // bound to the form, and writes into it later.
    if (!username && name && !pass) void this.fillInPassword(this.credentials);

    const { NFC_SCAN, BACK_BUTTON } = this.hooks.HOOK;
    // Without the deregistration kept here, the hooks would go on firing after the screen is gone,
    // and a further visit would add a second pair.
    this.deregister = _.hooks([
      this.hooks.register(NFC_SCAN, (tagId: string) => this.onCard({ tagId })),
      this.hooks.register(BACK_BUTTON, () => this.exit.onBackButton()),
    ]);
  }

  /** The end of the slide takes away the wait popup of whatever has begun before, and a second card would be read. */
  enter(): void {
    // Comes before the login, so that cards read from now on no longer go to earlyCard.
    this.isSlidingIn = false;
    if (this.earlyCard) this.login(this.earlyCard);
  }

  beforeLeave(): void {
    // Optional, as there is nothing to take back when beforeEnter has not run.
    this.deregister?.();
  }

  login(credentials: Credentials): void {
    // Whatever goes wrong was told to the user already.
    this.logins.login(credentials, { offerOfflineMode: true, showConnectionProblems: true }).catch(() => undefined);
  }

  async openLanguageSelect(): Promise<void> {
    // The name is both label and reference, so the chosen ref can be stored as the language
    // directly.
    const entries = Object.values(this.languages.LANGUAGES).map(
      (name) => new SelectEntry({ name, checked: name === this.language, ref: name }),
    );
    try {
      // Rejects when the dialog is closed, which skips the two assignments below.
      const { ref } = await this.select.showDialog('SELECT_LANGUAGE', entries, { fixedOrder: true, hideSearch: true });
      this.language = ref as typeof this.language;
      this.languages.saveSystemLanguage(this.language);
    } catch {
      // Closed without a choice: the language stays.
    }
  }

  openHelp(): void {
    void this.states.go(State.HELP);
  }

  openTimeClock(): void {
    void this.states.go(State.TIME_CLOCK);
  }

  checkForUpdates(): void {
    this.toasts.showShortToast('SEARCH');
    this.updates.check();
  }

  private onCard(card: Credentials): void {
    // Asked first, because this screen goes on receiving cards until it is left. With LOGIN no
    // longer current, a card must not start a login over the session that is opening.
    if (!this.states.is(State.LOGIN))
      void this.owner.tell(); // a restored session is opening
    else if (this.isSlidingIn) this.earlyCard = card;
    else this.login(card);
  }

  /** A developer's password lies in protected storage, which the phone opens later than this screen. */
  private async fillInPassword(credentials: Credentials): Promise<void> {
    await this.debugStorage.restorePassword();
    // Fills the field only if it is still empty, so a password typed while the storage was opening
    // is kept. If beforeEnter has replaced the credentials meanwhile, the write goes to the old
    // object and the form is untouched.
    credentials.password ||= this.config.stage.dev.mock.user.pass;
  }
}
