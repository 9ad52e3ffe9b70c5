import { Injectable, inject } from '@angular/core';
import type { Notice } from 'core/utils/notifications/Notice';
import type { Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { VersionService } from 'core/utils/update/VersionService';

interface LocalNotifications {
  setDefaults(options: object): void;
  schedule(notice: object, ok: Success<boolean>, scope: null, options: { skipPermission: boolean }): void;
  clearAll(ok: Success, scope: null): void;
  cancelAll(ok: Success, scope: null): void;
}

/** The phone counts importance from 1, a channel its priority from -2. */
const IMPORTANCE_OF_PRIORITY_0 = 3;

/** The phone's notification area. */
@Injectable({ providedIn: 'root' })
export class LocalNotificationPlugin extends PluginManager<LocalNotifications> {
  private readonly versions = inject(VersionService);
  /** A notice with the number of an earlier one would take its place, also one of an earlier run. */
  private nextId = Date.now() % 1_000_000_000;

  constructor() {
    super({ PLUGIN_PATH: 'cordova.plugins.notification.local' });
  }

  async setup(): Promise<void> {
    await this.onLoad().catch(() => undefined); // without it there is nothing to set up
    this.ex('setDefaults')({
      androidSmallIcon: 'res://icon',
      androidChannelEnableVibration: true,
      androidChannelEnableLights: true,
    });
  }

  /** Without a channel it goes to the phone's default one. */
  async localNotification(title: string, notice: Notice & { channelID?: string; channelName?: string }): Promise<void> {
    const { text, color, timeout, priority, channelID, channelName } = notice;
    const channel = this.versions.isBaseVersionAtLeast('9.0.0')
      ? { androidChannelId: channelID, androidChannelName: channelName }
      : { channel: channelID, channelDescription: channelName };
    const scheduled = {
      id: this.nextId++,
      title,
      text,
      androidColor: color,
      androidTimeoutAfter: timeout,
      androidChannelImportance: priority + IMPORTANCE_OF_PRIORITY_0,
      ...(channelID && channel),
    };
    await this.askBy('schedule', (member, ok) => member(scheduled, ok, null, { skipPermission: true }));
  }

  clearAll(): void {
    const ignoreAnswer = () => undefined;
    this.ex('clearAll')(ignoreAnswer, null);
    this.ex('cancelAll')(ignoreAnswer, null);
  }
}
