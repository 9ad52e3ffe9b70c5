import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { ReloadService } from 'core/utils/ReloadService';
import { Log } from 'core/utils/log/Log';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { optionalService, service } from 'core/utils/service';
import { recordsAreBack } from 'core/utils/storage/recordCopies';
import { Session, type SessionPool } from 'core/utils/storage/session/Session';
import { SessionLoaderStorage } from 'core/utils/storage/session/SessionLoaderStorage';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { latestScreen, restorableScreen } from 'core/utils/storage/session/restorableScreen';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { NFC } from 'core/utils/tokens/NFC';
import { OPEN_WORK } from 'core/utils/tokens/OPEN_WORK';

const SESSION_VALID_FOR_DEFAULT = 3 * 60 * 60 * 1000;
const SESSION_LOCK_VALID_FOR = 60 * 60 * 1000;
/** Restored again so soon, the session itself may be what makes the app fail. */
const SAFE_GUARD_THRESHOLD_IN_MS = 5 * 60 * 1000;
const OFFER_ABORT_AFTER_MS = 2000;
const RELOAD_AGAIN_AFTER_MS = 3000;
/** Who is still to try out his alarm, or to choose a new password, is not on duty yet. */
const BEFORE_DUTY: readonly string[] = [State.ALARM_CHECK, State.CHANGE_PASSWORD];

/** Brings a user who was working shortly before back to where he was. The login screen shows how far that is. */
@Injectable({ providedIn: 'root' })
export class SessionLoader {
  /** Looking for a stored session. */
  checking = false;
  /** Found one, and restoring it. */
  loading = false;
  showAbortButton = false;

  private readonly hooks = inject(HookService);
  private readonly login = inject(CurrentLogin);
  private readonly log = inject(Log);
  private readonly config = inject(CONFIG);
  private readonly session = inject(Session);
  private readonly serializer = inject(SessionSerializer);
  private readonly times = inject(SessionLoaderStorage);
  private readonly token = inject(TokenSessionStorage);
  private aborted = false;
  /** Somebody logs in anew: the old session is no longer wanted. */
  private overtaken = false;
  /** Until then nobody has decided what becomes of the stored session. */
  private isUndecided = false;
  /** The phone did not give out what the last user was writing: it stays there for the next try. */
  private isWorkLeft = false;
  /** So there is nothing that could meet the next user's token. */
  private isNothingStored = false;
  /** Missing when only the session itself can tell. */
  private changedAt?: number;
  private closePrompt?: () => void;

  /** Resolves when there was nothing to restore, or when it is restored. */
  async load(): Promise<void> {
    if (!this.config.stage.session.persist) return;
    const { HOOK } = this.hooks;
    this.hooks.register(HOOK.LOGOUT, () => this.forget(this.clearSession()));
    this.hooks.register(HOOK.SESSION_CHANGED, () => {
      // The times of the stored session may still be on their way back, and a newer record would hide them.
      if (!this.isUndecided || this.overtaken) this.times.saveSessionChangedTime();
    });
    this.hooks.register(HOOK.ALARM, () => this.times.lockSession());
    this.hooks.register(HOOK.ALARM_RESET, () => this.times.unlockSession());
    await this.run();
  }

  /** The session is over from this moment on, whenever the phone removes it. */
  async clearSession(): Promise<void> {
    this.times.noteLeftover();
    await this.removeSession();
  }

  /**
   * Every login begins here: nothing of the user before is left, in memory or on the phone, and no old session is
   * restored any more. Writes keep their order, so the stored rows go before the new user's come.
   */
  startAnew(): void {
    this.overtaken = true;
    this.loading = this.checking = false;
    this.closePrompt?.();
    this.login.end();
    this.session.canPersist = true;
    this.session.set({});
    this.forget(this.isUndecided || this.isWorkLeft ? this.drop() : this.clearSession());
  }

  abort(): void {
    const reload = () => service(ReloadService).reload();
    this.aborted = true;
    this.showAbortButton = false;
    this.drop().then(reload, reload);
    setTimeout(reload, RELOAD_AGAIN_AFTER_MS);
  }

  private async removeSession(): Promise<void> {
    await Promise.all([this.serializer.unset(), this.token.forget()]);
  }

  /** What a full or silent phone does not let go is not restored, and goes before the next session is written. */
  private forget(clearing: Promise<void>): void {
    clearing.catch((error: unknown) => void this.log.warn('Old session not cleared', error));
  }

  private async run(): Promise<void> {
    // Without a trace of a session the form need not wait. One may be found all the same.
    this.checking = this.readAge() !== undefined;
    this.isUndecided = true;
    const offerAbort = setTimeout(() => {
      this.checking = false;
      this.showAbortButton = true;
    }, OFFER_ABORT_AFTER_MS);

    try {
      if (!(await this.restore())) await this.discard();
    } catch (error) {
      this.log.warn('Could not load session', error);
      await this.discard();
    } finally {
      clearTimeout(offerAbort);
      this.loading = this.checking = this.isUndecided = false;
    }
  }

  private readAge(): number | undefined {
    const age = this.times.getSessionAge();
    this.changedAt = age === undefined ? undefined : Date.now() - age;
    return age;
  }

  /** False when there is nothing to restore, or when it must not be. */
  private async restore(): Promise<boolean> {
    const loginScreen = this.firstLoginScreen();
    if (!(await this.serializer.hasSession())) {
      this.isNothingStored = true;
      this.checking = false; // the login form need not wait for the clean-up
      return false;
    }
    // The first arrival there resets the app: whatever is restored or asked before would be gone.
    await loginScreen;
    await recordsAreBack();
    if (this.isOver()) return false;
    this.readAge();
    this.checking = false;
    if (!(await this.isWanted()) || this.isOver()) return false;

    this.loading = true;
    this.times.saveReloadTime();
    const [pool, token] = await Promise.all([this.serializer.load(), this.token.restore()]);
    if (this.isOver() || !Object.keys(pool).length) return false;
    pool['token'] = token;
    const screen = restorableScreen(pool);

    this.log.file.info(`Reloading session: ${screen}`);
    this.session.set(pool);
    const opened = service(StateService).go(screen, null, { disableAnimate: true, fast: true });
    optionalService(NFC)?.unlock(); // whoever holds his card to the phone meanwhile hears whose session it is
    await opened;
    if (this.isOver()) return false;
    this.log.file.info('Session reloaded');
    const { HOOK } = this.hooks;
    this.hooks.execute(HOOK.TASK_SCHEDULE_UPDATE);
    this.hooks.execute(HOOK.LOGIN_VALID);
    if (!BEFORE_DUTY.includes(screen)) this.hooks.execute(HOOK.LOGIN_COMPLETE, { sessionRestored: true });
    return true;
  }

  private async isWanted(): Promise<boolean> {
    if (this.times.hasLeftover() || this.times.hasOldToken()) return false;
    this.changedAt ??= changeOf(await this.serializer.read());
    if (Date.now() - this.changedAt > SESSION_VALID_FOR_DEFAULT) {
      this.log.warn('Session too old. Deleting.');
      this.times.unsetSessionAge();
      return false;
    }
    if ((this.times.getSessionLockAge() ?? Infinity) < SESSION_LOCK_VALID_FOR) {
      this.log.warn('Session locked. Deleting.');
      this.times.unlockSession();
      return false;
    }
    const isRepeated = (this.times.getReloadAge() ?? Infinity) <= SAFE_GUARD_THRESHOLD_IN_MS;
    return !isRepeated || !this.config.stage.session.safeguard || this.ask();
  }

  private async ask(): Promise<boolean> {
    const question = await service(PopupService).create({
      isConfirm: true,
      titleI18n: 'LOGIN',
      templateI18n: 'LOADING_LAST_SESSION_PROMPT',
      okTextI18n: 'CONTINUE',
      okType: 'button-royal',
      cancelTextI18n: 'NO',
      returnControls: true,
    });
    if (!question) return false;
    this.closePrompt = () => question.popup.close();
    if (this.isOver()) this.closePrompt();
    return (await question.result).confirmed === true;
  }

  private async discard(): Promise<void> {
    if (this.overtaken) return;
    // Nobody may find the data of a user who is not logged in.
    const wasRestoring = this.loading;
    if (wasRestoring) this.session.set({});
    await this.drop().catch((error: unknown) => void this.log.warn('Session not cleared', error));

    const states = service(StateService);
    if (!wasRestoring || states.is(State.LOGIN)) return;
    await states.go(State.LOGIN, null, { fast: true });
    service(ReloadService).reload();
  }

  /**
   * Removes the session that nobody comes back to. What its user was writing is read before the rows go, and they stay
   * when that fails, unless somebody logs in: his rows come next.
   */
  private async drop(): Promise<void> {
    const reading = this.keepOpenWork();
    if (!this.isNothingStored) this.times.noteLeftover(this.changedAt);
    else if (this.times.get()) this.times.unset();
    if (this.overtaken) return this.removeSession();
    await Promise.all([reading, this.token.forget()]);
    if (this.overtaken) return;
    if (this.isWorkLeft) this.times.noteLeftover(this.changedAt ?? Date.now());
    else await this.serializer.unset();
  }

  private async keepOpenWork(): Promise<void> {
    this.isWorkLeft = false;
    // He has logged out himself, or it is kept already.
    if (this.times.hasLeftover() && this.times.getSessionAge() === undefined) return;
    try {
      const session = await this.serializer.read();
      // Most starts find nobody, and the first screen need not wait for what is built here.
      if (session['user']) optionalService(OPEN_WORK)?.keep(session, this.changedAt ?? changeOf(session));
      this.times.unsetSessionAge();
    } catch (error) {
      this.isWorkLeft = !this.overtaken;
      this.log.warn('Open work not kept', error);
    }
  }

  private isOver(): boolean {
    return this.aborted || this.overtaken;
  }

  private firstLoginScreen(): Promise<void> {
    if (service(StateService).is(State.LOGIN)) return Promise.resolve();
    return new Promise((resolve) => {
      this.hooks.register(this.hooks.HOOK.RESET_APP, () => resolve(), { cleanupOnExecution: true });
    });
  }
}

/** When its user came to his last screen. A session that cannot tell is as old as can be. */
function changeOf(session: SessionPool): number {
  return Date.parse(latestScreen(session)?.timestamp ?? '') || 0;
}

const WATCH_ADDRESS_AFTER_MS = 1000;

/** Start-up step. */
export function startSessionRestore(): void {
  const loader = service(SessionLoader);
  if (service(Platform).isBrowser) dropSessionAtRoot(loader);
  void loader.load();
}

/** In a desktop browser: whoever types the root address wants to begin anew. */
function dropSessionAtRoot(loader: SessionLoader): void {
  // Without an event, which would open the screen once more.
  history.replaceState(null, '', '#/');
  setTimeout(() => {
    window.addEventListener('hashchange', () => {
      if (location.hash === '#/') void loader.clearSession();
    });
  }, WATCH_ADDRESS_AFTER_MS);
}
