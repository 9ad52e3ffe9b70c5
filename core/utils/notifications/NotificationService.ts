/*
 * Shows the app's own notices on the phone and hands push messages on to the hooks. From package
 * 9.1.0 on, notices go through the Firebase plugin and init connects push messages; with older
 * packages notices go through the local plugin. hasPush makes this choice for init, show and
 * clearAll, and waits for the version if it is not known yet. startNotifications ties init to
 * APP_LOADED, and what arrives later goes through passOn to the REMOTE_NOTIFICATION hook.
 */
import { Injectable, inject } from '@angular/core';
import { NotLoaded } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { FirebasePlugin, type PushMessage } from 'core/utils/notifications/FirebasePlugin';
import { LocalNotificationPlugin } from 'core/utils/notifications/LocalNotificationPlugin';
import { NotificationChannel } from 'core/utils/notifications/NotificationChannel';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Time } from 'core/utils/time/Time';
import { type KeyOrText, type TranslationParams, translate } from 'core/utils/translation/translate';
import { VersionService } from 'core/utils/update/VersionService';

interface NoticeOptions {
  /** Also while the user looks at the app. */
  alwaysShow?: boolean;
  /**
   * Handed to translate with the title. textParams is ignored when there is no text.
   */
  titleParams?: TranslationParams;
  textParams?: TranslationParams;
}

/** The first package that can take push messages. */
const PUSH_SINCE = '9.1.0';

/** Tells a user who is not looking at the app, and takes the server's push messages. */
@Injectable({ providedIn: 'root' })
export class NotificationService {
  /** Features add theirs when they are configured. */
  readonly CHANNEL = {
    BEACON: new NotificationChannel({ id: 'BLUETOOTH_BEACONS', timeout: 30_000 }),
    AGENDA: new NotificationChannel({ id: 'OCCURRENCES', priority: 1, timeout: 30_000 }),
    MEMO: new NotificationChannel({ id: 'MEMOS', priority: 1 }),
    SHIFTS: new NotificationChannel({ id: 'SHIFTS', priority: 1, timeout: 60_000 }),
    ALARM: new NotificationChannel({ id: 'ALARMS', priority: 2, color: '#CB403D', timeout: 3_600_000 }),
    CASES: new NotificationChannel({ id: 'CASES', priority: 1, timeout: 8 * 3_600_000 }),
    GEO_FENCE: new NotificationChannel({ id: 'GPS_CHECKPOINTS', timeout: 30_000 }),
    SPEEDOMETER: new NotificationChannel({ id: 'TIME_CONSTRAINTS', color: '#e38a00', timeout: 120_000 }),
  };
  private readonly firebase = inject(FirebasePlugin);
  private readonly hooks = inject(HookService);
  private readonly local = inject(LocalNotificationPlugin);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly status = inject(HardwareStatus);
  private readonly time = inject(Time);
  private readonly versions = inject(VersionService);

  async init(): Promise<void> {
    // Registered before the first await, so clearing works even while the version is still
    // unknown. Notices for one user do not stay for the next.
    this.hooks.register(this.hooks.HOOK.LOGIN_COMPLETE, () => this.clearAll());
    this.hooks.register(this.hooks.HOOK.LOGOUT, () => this.clearAll());
    if (!(await this.hasPush())) return this.local.setup();
    await this.firebase.onLoad().catch(() => undefined); // a phone without it takes no messages
    // onMessage does nothing while the plugin is not installed, hence the wait above. The callback
    // is in place before setup runs.
    this.onMessage((message) => this.passOn(message));
    await this.firebase.setup();
  }

  /** Resolves when the phone has taken the notification, or when there is nothing to show. */
  async show(
    title: KeyOrText,
    text: KeyOrText | null | undefined,
    channel: NotificationChannel,
    { alwaysShow, titleParams, textParams }: NoticeOptions = {},
  ): Promise<void> {
    // In a browser nothing is shown, not even with alwaysShow. On a phone an active view holds the
    // notice back unless alwaysShow is set.
    if (this.platform.isBrowser || (this.status.view.active && !alwaysShow)) return;
    // Null, undefined and an empty text all become undefined, so translate is never called without
    // a key.
    const message = { title: translate(title, titleParams), text: text ? translate(text, textParams) : undefined };
    this.log.debug('LN', message);
    const { id, name, color, timeout, priority } = channel;
    const notice = { text: message.text, color, timeout, priority };
    // Here the channel gives its color, timeout and priority; its id and name go to the local
    // plugin alone.
    if (await this.hasPush()) return this.firebase.localNotification(message.title, notice);
    return this.local.localNotification(message.title, { ...notice, channelID: id, channelName: name });
  }

  /**
   * Returns at once; a caller can neither wait for the clearing nor learn that it failed, which
   * ends up in the log.
   */
  clearAll(): void {
    void this.hasPush()
      .then((hasPush) => (hasPush ? this.firebase.clearAll() : this.local.clearAll()))
      .catch((error: unknown) => void this.log.warn('Notifications cannot be cleared', error));
  }

  /** What the server needs to reach this phone. */
  getToken(): Promise<string> {
    // Does not wait for the plugin: a call that comes too early is rejected with NotLoaded.
    return this.firebase.isInstalled() ? this.firebase.getToken() : Promise.reject(new NotLoaded());
  }

  onMessage(callback: (message: PushMessage) => void): void {
    if (this.firebase.isInstalled()) this.firebase.onMessage(callback);
  }

  /**
   * Data may come as JSON text or ready-made: '{"id":4}' becomes { id: 4 }, an object stays as it
   * is. Text that cannot be parsed, an empty one included, drops the whole message.
   */
  private passOn(message: PushMessage): void {
    let { data } = message;
    try {
      if (typeof data === 'string') data = JSON.parse(data) as unknown;
    } catch (error) {
      this.log.warn('A push message cannot be read', error);
      return;
    }
    // Works on a copy, so the plugin's message stays unchanged. Without data no such key is added.
    this.hooks.execute(this.hooks.HOOK.REMOTE_NOTIFICATION, { ...message, ...(data !== undefined && { data }) });
  }

  /** Unknown until the version of the package has been read. */
  private async hasPush(): Promise<boolean> {
    // A failed wait is swallowed, and the comparison below then decides without a version.
    if (!this.versions.baseVersion) await this.time.waitToLoad(this.versions, 'baseVersion').catch(() => undefined);
    return this.versions.isBaseVersionAtLeast(PUSH_SINCE);
  }
}

/** Start-up step. */
export function startNotifications(): void {
  const [hooks, notifications] = [service(HookService), service(NotificationService)];
  hooks.register(hooks.HOOK.APP_LOADED, () => notifications.init());
}
