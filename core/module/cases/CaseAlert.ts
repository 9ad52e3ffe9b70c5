import { Injectable, inject } from '@angular/core';
import type { Case } from 'core/module/cases/Case';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { CasesModal } from 'core/module/cases/ui/modal/CasesModal';
import type { Comment } from 'core/module/comments/Comment';
import { AudioService } from 'core/utils/audio/AudioService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import type { TranslationKey } from 'core/utils/translation/LanguageEnglish';

const WORK_MS = 1000;
const COMMENT_MS = 300;

/** Tells the user of new work and comments, whether he looks at the app or not. */
@Injectable({ providedIn: 'root' })
export class CaseAlert {
  private readonly audio = inject(AudioService);
  private readonly modal = inject(CasesModal);
  private readonly notifications = inject(NotificationService);
  private readonly screen = inject(ScreenWatcher);
  private readonly vibration = inject(VibrationService);

  showCase({ number, name }: Case): void {
    this.tell('NEW_CASES_ASSIGNED', `#${number}: ${name}`, WORK_MS);
    this.modal.advertise('NEW_CASE');
  }

  showCaseJob({ name }: CaseJob): void {
    this.tell('NEW_CASE_JOB_ASSIGNED', name, WORK_MS);
    this.modal.advertise('NEW_JOB');
  }

  showCaseComment({ message }: Comment): void {
    this.tell('NEW_COMMENT', message, COMMENT_MS);
    this.modal.advertise('NEW_COMMENT');
  }

  private tell(title: TranslationKey, text: string | undefined, vibrationMs: number): void {
    this.vibration.vibrate(vibrationMs);
    if (this.screen.isActive()) return;
    void this.notifications.show(title, text, this.notifications.CHANNEL.CASES);
    void this.audio.play(this.audio.SOUNDS.NOTIFICATION3);
  }
}
