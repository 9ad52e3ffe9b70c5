import { Injectable, inject } from '@angular/core';
import { UserDAO } from 'core/module/user/UserDAO';
import { userNameInformal } from 'core/utils/filters/UserNameInformalPipe';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { escapeHtml, translate } from 'core/utils/translation/translate';

const LONGEST_RESTORE_MS = 5 * 60 * 1000;

/** Nobody is to work under the name of a colleague whose session was brought back. */
@Injectable({ providedIn: 'root' })
export class SessionOwner {
  private readonly popups = inject(PopupService);
  private readonly restore = inject(SessionLoader);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly users = inject(UserDAO);

  /** For whoever wanted to log in meanwhile. */
  async tell(): Promise<void> {
    if (this.restore.loading) this.toasts.showLongToast('LOADING_LAST_SESSION');
    await this.time.wait(() => !this.restore.loading, LONGEST_RESTORE_MS).catch(() => undefined);
    const name = userNameInformal(this.users.getCurrent());
    if (!name || !this.states.isLoggedIn()) return; // it was not opened
    await this.popups.create({
      isAlert: true,
      titleI18n: 'LOGIN',
      template: translate('SOMEBODY_IS_LOGGED_IN', { name: escapeHtml(name) }),
      stackOnSamePriority: true,
    });
  }
}
