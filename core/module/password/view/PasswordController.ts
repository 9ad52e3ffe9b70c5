/*
 * Lets a user enter a new password, shows which requirements it meets and sends it to the server.
 * `beforeEnter` loads the rule, `validatePassword` renews `check` from the rule and both entries,
 * and `requirements` joins the two for display. `setPassword` saves and moves on to the login.
 * Going back from here ends the session, with or without a new password.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { PasswordRule } from 'core/module/password/PasswordRule';
import { PasswordRuleDAO } from 'core/module/password/PasswordRuleDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const REQUIREMENTS = [
  { name: 'min_length', text: 'CHARACTERS' },
  { name: 'require_capital', text: 'UPPER_CASE' },
  { name: 'require_lower', text: 'LOWER_CASE' },
  { name: 'require_number', text: 'DIGITS' },
  { name: 'require_special', text: 'SPECIAL_CHARACTERS' },
] as const;

/** Where a user lands whose password must be changed. The way on is a new login. */
@Component({
  selector: 'password-view',
  imports: [FormsModule, HeaderTitleElement, IonButton, IonContent, IonIcon, TranslatePipe],
  templateUrl: './PasswordView.html',
  styleUrl: './PasswordView.scss',
})
export class PasswordController {
  password = '';
  confirmation = '';
  isSaving = false;
  private rule = new PasswordRule();
  private readonly animation = inject(AnimationService);
  private readonly rules = inject(PasswordRuleDAO);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly users = inject(UserDAO);
  /**
   * Initialised after `rule` and `rules`, since fields are set in the order they are written and
   * this one reads both.
   */
  check = this.rules.validate(this.rule);

  /**
   * `takeUntilDestroyed` without an argument works only in an injection context, so the
   * subscription is made here and ends with the component.
   */
  constructor() {
    // Whoever leaves without a new password has to come back here.
    const changes = inject(Screens).start.pipe(takeUntilDestroyed());
    changes.subscribe(({ direction }) => direction === 'back' && this.users.endSession());
  }

  /** What the server asks for, and whether the entry has it. */
  get requirements(): { count: number; text: string; isMet: boolean }[] {
    // With `min_length` 8 and `require_number` 0 the list names the length but not the digits.
    return REQUIREMENTS.map(({ name, text }) => ({
      count: this.rule[name] ?? 0,
      text,
      isMet: this.check[name],
    })).filter(({ count }) => count > 0);
  }

  async beforeEnter(): Promise<void> {
    this.animation.startLoading();
    try {
      this.rule = await this.rules.getPasswordRule();
      // Something may have been typed while the rule was loading; it is measured again by the new
      // rule.
      this.validatePassword();
    } catch {
      // Without the rule the server alone decides.
    } finally {
      this.animation.stopLoading();
    }
  }

  validatePassword(): void {
    // A confirmation without a password has nothing to confirm, so emptying the first entry
    // empties the second.
    if (!this.password) this.confirmation = '';
    this.check = this.rules.validate(this.rule, this.password, this.confirmation);
  }

  async setPassword(): Promise<void> {
    if (this.isSaving) return; // two quick taps
    // Set before the first `await`, so that a second call finds it. After a success it stays true,
    // which also blocks taps while the login opens.
    this.isSaving = true;
    this.animation.startLoading();
    try {
      await this.users.changePassword(this.password);
      this.toasts.showShortToast('PASSWORD_CHANGED');
      // Read before the move, because a start in the direction 'back' ends the session.
      const username = this.users.getCurrent()?.username;
      await this.states.go(State.LOGIN, { username }, { goingBack: true, fast: true });
    } catch (failure) {
      // Only a failure allows another try.
      this.isSaving = false;
      // Errors of another kind have neither flag and end up as 'UNEXPECTED_ERROR'.
      const { connectionFailed, sessionExpired }: Partial<HTTPReject> = failure instanceof HTTPReject ? failure : {};
      // The login screen tells of an expired session.
      if (!sessionExpired) this.toasts.showLongToast(connectionFailed ? 'NO_CONNECTION' : 'UNEXPECTED_ERROR');
    } finally {
      this.animation.stopLoading();
    }
  }
}
