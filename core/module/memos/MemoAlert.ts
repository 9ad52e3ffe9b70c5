/*
 * Turns a new memo or comment into sound, a mark on the memos modal and vibration, and for a user
 * who is not looking also into a notification. Both public methods only choose text and
 * vibrations; one shared method does the rest. Whether the screen is active decides between the
 * two vibrations and whether a notification is shown at all.
 */
import { Injectable, inject } from '@angular/core';
import type { Memo } from 'core/module/memos/Memo';
import { MemosModal } from 'core/module/memos/ui/modal/MemosModal';
import { AudioService } from 'core/utils/audio/AudioService';
import { Config } from 'core/utils/config/Config';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { type Vibration, VibrationService } from 'core/utils/phone/VibrationService';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { label } from 'core/utils/translation/translate';

/** For a user who looks at the app, and for one who does not. */
type Vibrations = readonly [Vibration, Vibration];

/**
 * An active screen gets the single 500, an inactive one the row of three.
 */
const MEMO: Vibrations = [500, [500, 500, 500]];
const COMMENT: Vibrations = [200, 500];

/** Tells the user of new memos and comments, whether he looks at the app or not. */
@Injectable({ providedIn: 'root' })
export class MemoAlert {
  private readonly audio = inject(AudioService);
  private readonly config = inject(Config);
  private readonly modal = inject(MemosModal);
  private readonly notifications = inject(NotificationService);
  private readonly screen = inject(ScreenWatcher);
  private readonly vibration = inject(VibrationService);

  showMemo(memo: Memo): void {
    this.tell('NEW_MEMO', `${label('FROM')} ${memo.author ?? ''}`, memo, MEMO);
  }

  showComments(memo: Memo): void {
    this.tell('NEW_COMMENT', `in: ${memo.title}`, memo, COMMENT);
  }

  private tell(news: 'NEW_MEMO' | 'NEW_COMMENT', text: string, memo: Memo, [seen, unseen]: Vibrations): void {
    if (this.config.stage.dev.disable.memoNotification) return;
    // Read once, so that vibration and notification go by the same answer even if the screen
    // changes meanwhile.
    const isSeen = this.screen.isActive();
    void this.audio.play(this.audio.SOUNDS.NOTIFICATION3);
    this.modal.advertise(news);
    this.vibration.vibrate(isSeen ? seen : unseen);
    if (isSeen) return;
    // Fulfilment opens the memo. A rejection is swallowed, as it would otherwise surface as an
    // unhandled one.
    this.notifications.show(news, text, this.notifications.CHANNEL.MEMO).then(
      () => this.modal.open(memo),
      () => undefined, // the bubble waits for him
    );
  }
}
