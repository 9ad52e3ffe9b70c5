/*
 * Runs the app's own queue, storage and HTTP services in an Angular injector, with popups, toasts
 * and navigation replaced by small objects. A TestApp is one run; the databases and the session
 * are kept on the TestPhone and records in localStorage, so the next instance goes on from there.
 * Requests enter through report or send and go to HTTPDecorator. Every database statement goes
 * through pass, where killAt can end the run; after that, database calls that are still waiting
 * never resolve.
 */
import { Injector, NgZone, Provider, ɵINJECTOR_SCOPE, ɵNoopNgZone } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { FileUploadService } from 'core/utils/files/FileUploadService';
import { Hook } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import { Http } from 'core/utils/http/Http';
import { HTTPDecorator } from 'core/utils/http/HTTPDecorator';
import type { RequestOptions } from 'core/utils/http/HTTPReqOptions';
import type { RequestBody } from 'core/utils/http/RequestBody';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';
import { Log } from 'core/utils/log/Log';
import { LogIndexStorage } from 'core/utils/log/LogIndexStorage';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { useInjector } from 'core/utils/service';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { PageDatabases } from 'core/utils/storage/database/adapter/PageDatabases';
import { SQLitePlugin } from 'core/utils/storage/database/adapter/SQLitePlugin';
import { testStorage } from 'core/utils/storage/testing/storage';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { startSyncService, SyncService } from 'core/utils/sync/SyncService';
import { UnwrittenRequests } from 'core/utils/sync/UnwrittenRequests';
import { ToastService } from 'core/utils/toast/ToastService';
import { CurrentUser } from 'core/utils/tokens/CURRENT_USER';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';
import { FILE_UPLOAD } from 'core/utils/tokens/FILE_UPLOAD';
import { LOCATION_LINKER } from 'core/utils/tokens/LOCATION_LINKER';
import { LOG } from 'core/utils/tokens/LOG';
import { LOG_STORE } from 'core/utils/tokens/LOG_STORE';
import { SESSION_CHECK } from 'core/utils/tokens/SESSION_CHECK';
import { translate } from 'core/utils/translation/translate';
import { AppDatabases } from 'tests/queue/PhoneDatabases';
import type { TestPhone } from 'tests/queue/TestPhone';

/** One start of the app: its queue, its database layer and its way to the server. Only screens are left out. */
export class TestApp {
  readonly injector: Injector;
  readonly queue: SyncService;
  user: CurrentUser | null = null;
  /** Kills the app at a statement of its databases. */
  killAt?: { moment: 'before' | 'after'; statement: RegExp };
  /**
   * Aborted once, by kill, and never renewed, so a killed app stays dead and the next start needs
   * a new instance.
   */
  private readonly end = new AbortController();
  /** By id: whoever has worked with it. */
  private readonly users = new Set<number>();

  /**
   * The order counts: injector, stage settings, start, and the saved session last, so that the
   * queue begins with the phone's address and pace. features and start are called from here,
   * before the fields of a subclass are initialised, so an override cannot rely on those.
   */
  constructor(protected readonly phone: TestPhone) {
    const popups = {
      PRIORITY: { HIGH: 50 },
      // Every popup is confirmed at once, and its text is kept in phone.told.
      create: ({ titleI18n = '', template = '' }) => {
        phone.told.push(`${titleI18n} ${template}`.trim());
        return Promise.resolve({ confirmed: true });
      },
    };
    const tell = (key: string) => void phone.told.push(translate(key));
    const databases = new AppDatabases(phone.databases, (moment, sql) => this.pass(moment, sql));
    // Holds a request back for as long as the phone needs to find its position.
    const hold = ({ options }: HTTPRequest) => void (options!.heldUntil = Date.now() + phone.positionTakesMs);
    const locations = { hold, link: () => Promise.resolve() };
    // Says nothing about a request that is not stored.
    const confirm = (request: RequestTicket, key: string) => request.isStored() && tell(key);
    this.injector = Injector.create({
      providers: [
        { provide: ɵINJECTOR_SCOPE, useValue: 'root' },
        { provide: NgZone, useClass: ɵNoopNgZone },
        { provide: PageDatabases, useValue: databases },
        { provide: SQLitePlugin, useValue: databases }, // once `usePhoneTransfer` has made a phone of it
        { provide: PopupService, useValue: popups },
        { provide: ToastService, useValue: { showLongToast: tell, showShortToast: tell, confirm } },
        { provide: LOCATION_LINKER, useValue: locations },
        ...this.features(),
      ],
    });
    useInjector(this.injector);
    const { stage } = this.injector.get(Config);
    Object.assign(stage, { api: phone.api, debug: false, ...phone.pace });
    this.injector.get(HookService).register(Hook.TOAST, (text: string) => phone.told.push(text));
    this.start();
    this.queue = this.injector.get(SyncService);
    // A session left by an earlier run is taken up again without a call of logIn.
    if (phone.session) this.begin(phone.session);
  }

  /** What stands above the queue. */
  protected features(): Provider[] {
    // Whatever state is asked for, going there logs the user out.
    const go = () => Promise.resolve(this.logOut());
    const checkUserSession = () => this.injector.get(Http).get(this.url('user'));
    const screens = { is: () => false, isLoggedIn: () => !!this.user, go };
    return [
      ...testStorage({ user: () => this.user }),
      { provide: CURRENT_ZONE, useValue: { getCurrent: () => undefined, update: () => Promise.resolve() } },
      { provide: LOG, useExisting: Log },
      { provide: LOG_STORE, useExisting: LogIndexStorage },
      { provide: FILE_UPLOAD, useExisting: FileUploadService },
      { provide: SESSION_CHECK, useValue: { checkUserSession } },
      { provide: StateService, useValue: screens },
    ];
  }

  protected start(): void {
    startSyncService();
  }

  get gone(): AbortSignal {
    return this.end.signal;
  }

  async logIn(username: string): Promise<void> {
    // Overrides the default of send, because the login has to be answered before the user can be
    // asked for.
    await this.send('POST', 'auth/app', { username, password: username }, { offline: false });
    const { data } = await this.injector.get(Http).get<{ id: number }>(this.url('user'));
    const token = this.injector.get(TokenSessionStorage).getToken()!;
    this.phone.session = { id: data.result.id, username, token };
    this.begin(this.phone.session);
  }

  logOut(): void {
    void this.injector.get(TokenSessionStorage).unset();
    // Listeners of LOGOUT still find the user, those of RESET_APP no longer do. With the phone's
    // session cleared in between, the next start begins logged out.
    this.execute(Hook.LOGOUT);
    this.user = null;
    this.phone.session = undefined;
    this.execute(Hook.RESET_APP);
  }

  /** What a guard reports: it waits in the queue until the server has it. */
  report(notes: string, options: RequestOptions = {}): Promise<RequestTicket> {
    const description = { type: 'CAPTURE_EVENT', details: notes };
    return this.send('POST', 'incidents', incident(notes), { description, ...options }) as Promise<RequestTicket>;
  }

  send(method: 'POST' | 'PUT', route: string, data: object, options: RequestOptions = {}): Promise<unknown> {
    // Options given by the caller win over these defaults.
    const given = { offline: true, matter: null, ...options };
    const call = { method, url: this.url(route), data: data as RequestBody, options: given };
    return this.injector.get(HTTPDecorator).dispatch(call);
  }

  url(route: string): string {
    return this.injector.get(UrlBuilder).get(route);
  }

  execute(hook: string, argument?: unknown): void {
    this.injector.get(HookService).execute(hook, argument);
  }

  kill(): void {
    if (this.gone.aborted) return;
    // Has to come first: from here on whileAlive holds everything back, so statements that the
    // reset below may cause never reach the databases.
    this.end.abort();
    this.forgetUnwritten();
    // Only ends its timers: nothing that it does from now on gets anywhere.
    const records = Object.entries(localStorage) as [string, string][];
    // The reset may change localStorage, which a killed app could no longer do, so the copy taken
    // before is put back afterwards.
    this.execute(Hook.RESET_APP);
    localStorage.clear();
    for (const [key, value] of records) localStorage.setItem(key, value);
  }

  /** What it had only in memory must not find its way into the databases of the next start. */
  private forgetUnwritten(): void {
    for (const id of this.users) {
      const { requests, settled } = this.injector.get(UnwrittenRequests).of(id);
      requests.clear();
      settled.clear();
    }
  }

  /** A killed app never gets an answer. */
  whileAlive(): Promise<void> {
    // A promise that never settles, rather than a rejection: the waiting code just stops, and its
    // error handling does not run either.
    return this.gone.aborted ? new Promise(() => undefined) : Promise.resolve();
  }

  /**
   * Serves both a fresh login and a session found at the start. User and token are set before the
   * hooks, so that their listeners already find them.
   */
  protected begin({ id, username, token }: NonNullable<TestPhone['session']>): void {
    this.user = { id, username };
    this.users.add(id);
    this.injector.get(TokenSessionStorage).setToken(token);
    this.execute(Hook.LOGIN_VALID);
    this.execute(Hook.LOGIN_COMPLETE);
  }

  /**
   * A kill "before" an INSERT loses the row, since the statement never runs; "after" it the row is
   * stored, but the app never hears of it.
   */
  private pass(moment: 'before' | 'after', statement: string): Promise<void> {
    if (this.killAt?.moment === moment && this.killAt.statement.test(statement)) this.kill();
    return this.whileAlive();
  }
}

export function incident(notes: string): object {
  return { zoneId: 11, occurrenceTypeId: 601, notes };
}
