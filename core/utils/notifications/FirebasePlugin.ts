import { Injectable, inject } from '@angular/core';
import { LocalNotificationPlugin } from 'core/utils/notifications/LocalNotificationPlugin';
import type { Notice } from 'core/utils/notifications/Notice';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';
import { translate } from 'core/utils/translation/translate';

/** As the server has sent it; `data` is a text. */
export type PushMessage = Record<string, unknown>;

interface Messaging {
  getToken(ok: Success<string>, err: Failure): void;
  onMessageReceived(callback: (message: PushMessage) => void, err?: Failure): void;
  grantPermission(ok: Success<boolean>, err: Failure): void;
  setDefaultChannel(channel: { id: string; name: string }, ok: Success, err: Failure): void;
  deleteChannel(id: string, ok: Success, err: Failure): void;
  clearAllNotifications(ok: Success, err: Failure): void;
}

const DEFAULT_CHANNEL = 'fcm_default_channel';
/** Created by older packages of the app. */
const FORMER_CHANNELS = ['BLUETOOTH_BEACONS', 'OCCURRENCES', 'MEMOS', 'CASES', 'GPS_CHECKPOINTS', 'TIME_CONSTRAINTS'];

/** Push messages. All notifications of the app share one channel here. */
@Injectable({ providedIn: 'root' })
export class FirebasePlugin extends PluginManager<Messaging> {
  private readonly local = inject(LocalNotificationPlugin);

  constructor() {
    super({
      PLUGIN_PATH: 'FirebasexMessaging',
      PLUGIN_NAME: 'FirebasePlugin',
      limitsMs: { getToken: NO_LIMIT, grantPermission: NO_LIMIT },
    });
  }

  async setup(): Promise<void> {
    const changes = [
      this.local.setup(),
      this.renameChannel(translate('NOTIFICATIONS')),
      ...FORMER_CHANNELS.map((id) => this.removeChannel(id)),
    ];
    await Promise.allSettled(changes); // an iPhone has no channels
  }

  requestPermission = () => this.ask('grantPermission');
  renameChannel = (name: string) => this.ask('setDefaultChannel', { id: DEFAULT_CHANNEL, name });
  removeChannel = (id: string) => this.ask('deleteChannel', id);
  clearAll = () => this.ask('clearAllNotifications');
  getToken = () => this.ask('getToken');

  /** The same road for messages that come while the app is in front and behind. */
  onMessage(handler: (message: PushMessage) => void, onFailure?: Failure): void {
    this.ex('onMessageReceived')(handler, onFailure);
  }

  localNotification(title: string, notice: Notice): Promise<void> {
    return this.local.localNotification(title, notice);
  }
}
