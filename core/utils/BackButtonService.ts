import { Injectable, inject } from '@angular/core';
import { Platform as PhoneKeys } from '@ionic/angular';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { BringToFrontPlugin } from 'core/utils/phone/BringToFrontPlugin';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';

type BackListener = () => unknown;
type Layer = 'dialog' | 'popup';

/** Above whatever the screen framework does by itself at this key, such as closing a dialog. */
const PRIORITY = 501;
const BRING_TO_FRONT_MS = 1000;

/** Decides what the phone's back button and the back arrow of the header do. */
@Injectable({ providedIn: 'root' })
export class BackButtonService {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private isLocked = false;
  /** Of the open dialogs, and of the popups, which lie above all dialogs. The last one of each is on top. */
  private readonly temporaryListeners: Record<Layer, BackListener[]> = { dialog: [], popup: [] };
  private screenListener?: BackListener;

  init(): void {
    service(PhoneKeys).backButton.subscribeWithPriority(PRIORITY, () => this.back());
    void service(Time)
      .delay(BRING_TO_FRONT_MS)
      .then(() => service(BringToFrontPlugin).bringToFront());
  }

  back(): void {
    this.log.file.info('BackButton');
    const { dialog, popup } = this.temporaryListeners;
    const listener = popup.at(-1) ?? dialog.at(-1) ?? this.screenListener;
    const states = service(StateService);
    if (this.isLocked) this.log.warn('BB - locked');
    else if (listener) listener();
    else if (states.canGoBack()) states.goBack().catch(() => undefined);
    else this.hooks.execute(this.hooks.HOOK.BACK_BUTTON);
  }

  /** For a screen with a way back of its own. What is open above it comes first. */
  setListener(listener?: BackListener): void {
    if (this.screenListener) this.log.debug('BB - Listener already applied');
    if (listener) this.screenListener = listener;
  }

  unSetListener(): void {
    this.screenListener = undefined;
  }

  /** For a dialog or popup, as long as it is open. The one below gets the button back when it closes. */
  setTemporaryListener(listener: BackListener, layer: Layer = 'dialog'): void {
    this.temporaryListeners[layer].push(listener);
  }

  /** Only who has set a listener can take it away. */
  unSetTemporaryListener(listener: BackListener): void {
    for (const listeners of Object.values(this.temporaryListeners)) _.pull(listeners, [listener]);
  }

  /** Does not count: one `unlock` frees the button. */
  lock(): void {
    this.isLocked = true;
  }

  unlock(): void {
    this.isLocked = false;
  }
}

/** Start-up step. */
export function startBackButton(): void {
  service(Platform).onReady(() => service(BackButtonService).init());
}
