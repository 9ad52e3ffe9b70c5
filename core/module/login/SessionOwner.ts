import { Injectable, inject } from '@angular/core';
import { UserDAO } from 'core/module/user/UserDAO';
import { userNameInformal } from 'core/utils/filters/UserNameInformalPipe';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { escapeHtml, translate } from 'core/utils/translation/translate';

const LONGEST_RESTORE_MS = 5 * 60 * 1000;
/** An alarm takes its place. */
const TELL_AGAIN_AFTER_MS = 1000;

/** Nobody is to work under the name of a colleague whose session was brought back. */
@Injectable({ providedIn: 'root' })
export class SessionOwner {
  private readonly login = inject(CurrentLogin);
  private readonly popups = inject(PopupService);
  private readonly restore = inject(SessionLoader);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly users = inject(UserDAO);
  private isTelling = false;

  /** For whoever wanted to log in meanwhile. */
  async tell(): Promise<void> {
    if (this.restore.loading) this.toasts.showLongToast('LOADING_LAST_SESSION');
    if (this.isTelling) return; // the card is held to the phone again
    this.isTelling = true;
    try {
      await this.time.wait(() => !this.restore.loading, LONGEST_RESTORE_MS).catch(() => undefined);
      const name = userNameInformal(this.users.getCurrent());
      if (!name || !this.states.isLoggedIn()) return; // it was not opened
      const login = this.login.id;
      while (login === this.login.id && !(await this.hasRead(name))) await this.time.delay(TELL_AGAIN_AFTER_MS);
    } finally {
      this.isTelling = false;
    }
  }

  private async hasRead(name: string): Promise<boolean> {
    const answer = await this.popups.create({
      isAlert: true,
      titleI18n: 'LOGIN',
      template: translate('SOMEBODY_IS_LOGGED_IN', { name: escapeHtml(name) }),
      priority: this.popups.PRIORITY.MEDIUM, // before the question about the owner's tour, which comes again
    });
    return !!answer?.confirmed;
  }
}
