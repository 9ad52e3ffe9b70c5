import { Injector, Provider, ProviderToken, Type } from '@angular/core';
import { clock } from 'phone/testing/clock';
import { startCaseEvents } from 'core/module/cases/CaseEventManager';
import { startIncidents } from 'core/module/incident/leftIncident';
import { LoginSequence } from 'core/module/login/LoginSequence';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { OfflineScans } from 'core/module/offlineMode/OfflineScans';
import { NFCScanner } from 'core/module/scannable/checkpoint/tag/NFCScanner';
import { startSchedules } from 'core/module/schedule/ScheduleDAO';
import { UnfinishedTour } from 'core/module/start/UnfinishedTour';
import { startTours, TourService } from 'core/module/task/tour/TourService';
import type { Credentials } from 'core/module/user/Credentials';
import { UserDAO } from 'core/module/user/UserDAO';
import { startSites } from 'core/module/zone/ZoneService';
import { registerScreens } from 'core/start/screens';
import { serviceTokens } from 'core/start/tokens';
import { Config } from 'core/utils/config/Config';
import { Hook } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import { startUnsentChanges } from 'core/utils/http/UnsentChanges';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { startNavigation, StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { ProtectedStorage } from 'core/utils/storage/ProtectedStorage';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { startSyncService } from 'core/utils/sync/SyncService';
import { ToastPosition } from 'core/utils/toast/ToastPosition';
import { type ToastOptions, ToastService } from 'core/utils/toast/ToastService';
import { ToastStyle } from 'core/utils/toast/ToastStyle';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { usePhoneTransfer } from 'tests/queue/PhoneTransfer';
import { TestApp } from 'tests/queue/TestApp';
import { Dialogs } from 'tests/randomShifts/Dialogs';
import type { ShiftPhone, Walk } from 'tests/randomShifts/ShiftPhone';

const CARDS: Partial<Record<string, string>> = { guard: '04A2B3C4', nowak: '04A2B3C5' };

/** As in the app, but for what only screens and phones need. */
const STEPS = [
  startNavigation,
  registerScreens,
  startCaseEvents,
  startIncidents,
  startSchedules,
  startTours,
  startSites,
  startSyncService,
  startUnsentChanges,
  () => service(NFCScanner).startListening(),
];

/** The whole app but what is drawn: a test uses the services that the screens use. */
export class ShiftApp extends TestApp {
  declare protected readonly phone: ShiftPhone;
  readonly dialogs = new Dialogs(this.injector);
  /** Resolves when it was killed: nobody else answers any more. */
  readonly death = new Promise<undefined>((resolve) =>
    this.gone.addEventListener('abort', () => resolve(undefined), { once: true }),
  );

  constructor(phone: ShiftPhone) {
    super(phone);
    this.gone.addEventListener('abort', () => {
      phone.kills.push(clock.now());
      // A screen that still opens in a dead app would find the services of the next start.
      this.get(Screens).success.complete();
    });
  }

  /** The walk that goes on. */
  get walk(): Walk | undefined {
    if (!this.get(StateService).isChildStateOf(State.ZONE_TOUR)) return undefined;
    const { editTimestamp } = this.get(TourService).oTourCase ?? {};
    return editTimestamp ? { began: Date.parse(editTimestamp) } : undefined;
  }

  get loggedIn(): boolean {
    return !!this.get(UserDAO).getCurrent();
  }

  get<T>(type: ProviderToken<T>): T {
    return this.injector.get(type);
  }

  /** Whoever was logged in when the app was killed comes back, if his session is still good. */
  async open(): Promise<void> {
    const restored = this.get(SessionLoader).load();
    await this.get(Screens).go(State.LOGIN); // the first screen is not the user's choice
    await restored;
    this.noteUser();
  }

  /** With all that a login loads. */
  override async logIn(username: string): Promise<void> {
    const never = new Promise(() => undefined);
    await this.get(LoginSequence).run(credentialsOf(username), never);
    await this.sendScans();
    await this.get(StateService).go(State.START, null, { fast: true });
    this.execute(Hook.LOGIN_COMPLETE);
    this.noteUser();
    // As the app does by itself.
    const refused = () => undefined;
    this.get(UnfinishedTour).ask().catch(refused);
    this.get(MemoDAO).list().catch(refused);
  }

  /** Of the offline mode: they come first, and what does not get through waits for the next login. */
  private sendScans(): Promise<void> {
    const scans = this.get(OfflineScans);
    scans.open();
    return scans.upload(new Promise(() => undefined));
  }

  /** As at the end of a shift without a connection: what waits is sent at the next login. */
  async leave(): Promise<void> {
    const left = new Promise<void>((resolve) =>
      this.get(HookService).register(Hook.RESET_APP, () => resolve(), { cleanupOnExecution: true }),
    );
    this.get(LogoutSyncPrompt).invalidateSession();
    await left;
    this.noteUser();
  }

  protected override features(): Provider[] {
    const { secrets } = this.phone;
    let onKept: () => void;
    const memory: Pick<ProtectedStorage, 'read' | 'write' | 'remove' | 'onKept'> = {
      onKept: (_key, tell) => (onKept = tell),
      read: (key) => Promise.resolve(secrets.get(key)),
      write: (key, value) => Promise.resolve(secrets.set(key, value)).then(onKept),
      remove: (key) => Promise.resolve(secrets.delete(key)).then(onKept),
    };
    return [
      ...serviceTokens,
      { provide: ProtectedStorage, useValue: memory },
      { provide: PopupService, useClass: PopupService },
      { provide: ToastService, useValue: this.toasts() },
    ];
  }

  private toasts(): Partial<ToastService> {
    const tell = (key: string, { i18nParam }: ToastOptions = {}) => {
      const user = this.get(UserDAO).getCurrent()?.username;
      if (!user || this.gone.aborted) return;
      const name = i18nParam?.['name'] as string | undefined;
      this.phone.messages.push({ key, name, user, at: clock.now(), walk: this.walk });
    };
    const confirm = (request: RequestTicket, key: string) => request.isStored() && tell(key);
    return { STYLE: ToastStyle, POSITION: ToastPosition, showShortToast: tell, showLongToast: tell, confirm };
  }

  protected override start(): void {
    usePhoneTransfer(this);
    this.get(Config).stage.session.safeguard = false; // it is killed more often than any real one
    for (const step of this.steps()) step();
  }

  protected steps(): (() => void)[] {
    return STEPS;
  }

  protected noteUser(): void {
    const user = this.get(UserDAO).getCurrent();
    this.user = user ? { id: user.id, username: user.username } : null;
  }
}

/** Whoever has an identity card holds it to the phone. */
export function credentialsOf(username: string): Credentials {
  const tagId = CARDS[username];
  return tagId ? { tagId } : { username, password: username };
}

/** For a service that belongs to one screen. */
export function onScreen<T>({ injector }: ShiftApp, type: Type<T>): T {
  return Injector.create({ providers: [{ provide: type }], parent: injector }).get<T>(type);
}
