import { Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { Time } from 'core/utils/time/Time';
import { TimerPlugin } from 'core/utils/timer/TimerPlugin';
import { ToastService } from 'core/utils/toast/ToastService';
import { KeyOrText } from 'core/utils/translation/translate';

const MARKER = 'APP_RELOAD';
const PAUSE_BETWEEN_RELOADS_MS = 60_000;
/** The phone's timers may never answer. */
const LONGEST_WAIT_MS = 3000;
const RESET_MS = 500;
const LAST_WORDS_MS = 100;

/** Starts the app again from its start page, in an orderly way. */
@Injectable({ providedIn: 'root' })
export class ReloadService {
  private readonly log = inject(Log);
  private readonly screen = inject(ScreenWatcher);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly timers = inject(TimerPlugin);
  private readonly toasts = inject(ToastService);

  reload(message?: KeyOrText): void {
    if (this.time.tempLock(MARKER, PAUSE_BETWEEN_RELOADS_MS)) this.log.file.info('App reload rejected');
    else this.prepare(message).catch((error) => void this.log.file.info('App reload rejected', error));
  }

  /** The app never goes on over what this removes, so neither an earlier reload nor a silent phone holds it up. */
  async reloadAfter(removal: () => Promise<void>): Promise<void> {
    this.log.file.info('Requested app reload');
    // Another reload, such as that of an update, must not come in the middle.
    this.time.resetLock(MARKER);
    this.time.tempLock(MARKER, PAUSE_BETWEEN_RELOADS_MS);
    await Promise.race([this.endWork(), this.time.delay(LONGEST_WAIT_MS)]);
    await removal();
    location.reload();
  }

  private async prepare(message?: KeyOrText): Promise<void> {
    await this.screen.waitForActivation(MARKER);
    if (message) this.toasts.showLongToast(message);
    this.log.file.info('Requested app reload');

    const fallback = setTimeout(() => this.restart(), LONGEST_WAIT_MS);
    await this.endWork();
    clearTimeout(fallback);
    this.restart();
  }

  private async endWork(): Promise<void> {
    try {
      await this.leaveWork();
      await this.timers.removeAll(); // not before: the login screen starts the heartbeat anew
    } catch {
      // Nothing more can be done for them.
    }
  }

  private async leaveWork(): Promise<void> {
    const { LOGIN } = this.states.STATE;
    if (this.states.is(LOGIN)) return;
    await this.states.go(LOGIN, null, { fast: true });
    await this.time.delay(RESET_MS);
  }

  private restart(): void {
    if (!this.states.is(this.states.STATE.LOGIN)) return;
    this.log.file.info('Reloading app');
    setTimeout(() => location.reload(), LAST_WORDS_MS);
  }
}
