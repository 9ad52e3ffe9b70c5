import { Injectable, inject } from '@angular/core';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { HookService } from 'core/utils/HookService';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { optionalService, service } from 'core/utils/service';
import { SessionLoaderStorage } from 'core/utils/storage/session/SessionLoaderStorage';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { Time } from 'core/utils/time/Time';
import { SESSION_END_WARNING } from 'core/utils/tokens/SESSION_END_WARNING';

/** The login screen has to stand still before a popup opens over it. */
const POPUP_AFTER_MS = 500;

/** Leads the user back to where he has logged in when the server no longer knows the session. */
@Injectable({ providedIn: 'root' })
export class SessionExpiry {
  private readonly hooks = inject(HookService);
  private readonly login = inject(CurrentLogin);
  private readonly token = inject(TokenSessionStorage);
  private readonly time = inject(Time);
  private readonly times = inject(SessionLoaderStorage);

  handle(): void {
    this.hooks.execute(this.hooks.HOOK.BEFORE_LOGOUT, { sessionExpired: true });
    const screens = service(StateService);
    const isAtTimeClock = screens.is(State.TIME_CLOCK_CONTROLS);
    if (!isAtTimeClock && !screens.isLoggedIn()) return;
    // Other replies of this session may still come, and must not bring its token back.
    this.login.end();
    void this.token.unset();
    // What he was writing was saved on that hook, and the next start must not find it once more.
    this.times.noteLeftover();
    // The server has ended the session whatever the user just tapped, so this change may not be refused for its pace.
    screens.go(isAtTimeClock ? State.TIME_CLOCK : State.LOGIN, undefined, { goingBack: true, fast: true }).then(
      () => this.explain(),
      () => undefined, // refused, and logged there: the user stays where he is and needs no explanation
    );
  }

  private async explain(): Promise<void> {
    if (optionalService(SESSION_END_WARNING)?.begin()) return;
    await this.time.delay(POPUP_AFTER_MS);
    const popups = service(PopupService);
    await popups.create({ isAlert: true, titleI18n: 'SESSION_LOGOUT', priority: popups.PRIORITY.HIGH });
  }
}
