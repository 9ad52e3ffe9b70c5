import { Injectable, inject } from '@angular/core';
import { AudioService, type LoopOptions } from 'core/utils/audio/AudioService';
import { BackButtonService } from 'core/utils/BackButtonService';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { ModalService } from 'core/utils/modal/ModalService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { BringToFrontPlugin } from 'core/utils/phone/BringToFrontPlugin';
import { PhoneCallState } from 'core/utils/phone/PhoneCallState';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { ScreenLocker } from 'core/utils/screen/ScreenLocker';
import type { KeyOrText } from 'core/utils/translation/translate';

export interface AttentionOptions {
  /** Looped until the release. */
  sound?: keyof AudioService['SOUNDS'];
  soundOpt?: LoopOptions;
  /** Nothing else can be done meanwhile: no dialogs, no way back, no scans. */
  lockWorkFunctions?: boolean;
  /** The long pattern of an alarm in place of one vibration. */
  pushyVibration?: boolean;
  /** Its release silences whatever sounds then. */
  motherOfGodPriority?: boolean;
  /** For a user who is not looking at the app. */
  notification?: { title: KeyOrText; text?: KeyOrText };
}

interface Hold extends AttentionOptions {
  allowTags?: () => void;
}

const VIBRATION_MS = 1500;
const RELOCK_MS = 500;

/** Gets the attention of a guard whose phone lies dark in a pocket. A step that fails stops none after it. */
@Injectable({ providedIn: 'root' })
export class FullAttention {
  private readonly audio = inject(AudioService);
  private readonly backButton = inject(BackButtonService);
  private readonly front = inject(BringToFrontPlugin);
  private readonly log = inject(Log);
  private readonly modals = inject(ModalService);
  private readonly nfc = inject(NFCService);
  private readonly notifications = inject(NotificationService);
  private readonly screen = inject(ScreenLocker);
  private readonly vibration = inject(VibrationService);
  private holds = 0;
  private hasLitScreen = false;
  /** The hold whose vibration runs: a later one has replaced that of an earlier one. */
  private vibrating?: Hold;

  constructor() {
    const hooks = inject(HookService);
    // A call that nobody answers lights the screen, too.
    hooks.register(hooks.HOOK.PHONE_CALL_STATUS_CHANGE, (state: string) => {
      if (state === PhoneCallState.RINGING) this.hasLitScreen = true;
    });
  }

  /** Gives the function that ends it. */
  hold(options: AttentionOptions = {}): () => void {
    const { sound, notification, lockWorkFunctions, pushyVibration } = options;
    const hold: Hold = { ...options };
    this.holds++;
    this.hasLitScreen = true;
    // The hold may be over before the phone has answered.
    let unlocked: Promise<(() => Promise<void>) | void> | undefined;
    this.run(
      () => void (unlocked = this.screen.unlock().catch(this.ignore)),
      () => this.front.bringToFront(),
      () => {
        this.vibrating = hold;
        if (pushyVibration) this.vibration.alarm();
        else this.vibration.vibrate(VIBRATION_MS);
      },
    );
    if (lockWorkFunctions) {
      this.run(
        () => this.modals.closeAll(),
        () => this.backButton.lock(),
        // A mere lock would end with the next wait popup, or with a warning whose place an alarm takes.
        () => (hold.allowTags = this.nfc.refuse('NFC_SCANNING_LOCKED')),
      );
    }
    if (sound) this.run(() => void this.audio.loop(this.audio.SOUNDS[sound], options.soundOpt));
    if (notification) {
      const { ALARM } = this.notifications.CHANNEL;
      this.run(() => void this.notifications.show(notification.title, notification.text, ALARM).catch(this.ignore));
    }
    return () => this.release(hold, () => unlocked?.then((lock) => lock?.()));
  }

  /** To be asked when the screen goes dark: whether it had been lit here. Then nobody has touched the phone. */
  hasLitTheScreen(): boolean {
    const { hasLitScreen } = this;
    this.hasLitScreen = this.holds > 0;
    return hasLitScreen;
  }

  private release(hold: Hold, relock: () => Promise<void> | undefined): void {
    const { sound, motherOfGodPriority, lockWorkFunctions } = hold;
    this.holds--;
    if (sound) this.run(() => this.audio.stop(motherOfGodPriority ? undefined : this.audio.SOUNDS[sound]));
    if (this.vibrating === hold) this.run(() => this.vibration.cancel());
    if (lockWorkFunctions) {
      this.run(
        () => hold.allowTags?.(),
        () => this.backButton.unlock(),
      );
    }
    setTimeout(() => void relock()?.catch(this.ignore), RELOCK_MS);
  }

  private run(...steps: (() => void)[]): void {
    for (const step of steps) {
      try {
        step();
      } catch (error) {
        this.log.error('A step of the alarm failed', error);
      }
    }
  }

  /** An iPhone has no screen lock to open, and another hold may own the screen by now. */
  private readonly ignore = (): void => undefined;
}
