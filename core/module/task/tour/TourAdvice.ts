/*
 * Turns the pace of a walk into messages: `count` compares the flags of the speedometer before and
 * after an update, and a flag that has just gone up leads to a notification, a sound and then a
 * popup or a toast. The speedometer on the case is the only memory between two calls. Both kinds
 * of message first wait for the screen.
 */
import { Injectable, inject } from '@angular/core';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourSpeedometer } from 'core/module/task/tour/TourSpeedometer';
import { AudioService } from 'core/utils/audio/AudioService';
import { Log } from 'core/utils/log/Log';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { PopupService } from 'core/utils/popup/PopupService';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText, TranslationParams } from 'core/utils/translation/translate';

/** After the phone was taken out of the pocket. */
const ATTENTION_MS = 500;

/** Tells a guard when he walks a tour too fast or too slowly. */
@Injectable({ providedIn: 'root' })
export class TourAdvice {
  private readonly audio = inject(AudioService);
  private readonly log = inject(Log);
  private readonly notifications = inject(NotificationService);
  private readonly popups = inject(PopupService);
  private readonly screen = inject(ScreenWatcher);
  private readonly speedometer = inject(TourSpeedometer);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);

  /** Every second of a walk that is not complete. At most one advice at a time, each when its reason turns up. */
  count(tourCase: TourCase): void {
    if (tourCase.isCompleted()) return;
    tourCase.updateDuration();
    const { min, max } = tourCase.task?.targetTime ?? { min: {}, max: {} };
    if (!min.informUser && !max.informUser) return;

    // Must be read before `update`, and works only as long as that puts a new object on the case:
    // if it changed this one, no flag would look new.
    const before = tourCase.speedometer;
    const now = this.speedometer.update(tourCase).speedometer;
    // True only for the step from unset to set. A `slowdown` that lasts for many seconds is told
    // once, and again only after it was gone in between.
    const isNew = (flag: 'maxExceeded' | 'speedup' | 'slowdown') => !!now[flag] && !before[flag];
    if (max.informUser && isNew('maxExceeded')) void this.warn('TOUR_TIME_EXCEEDED', max.sec!);
    else if (max.informUser && isNew('speedup')) void this.recommend('RECOMMENDATION_FASTER');
    else if (min.informUser && isNew('slowdown')) void this.recommend('RECOMMENDATION_SLOWER');
  }

  /** Resolves when the guard has closed the message. */
  async warn(templateI18n: 'TOUR_TIME_EXCEEDED' | 'TOUR_TIME_UNDERCUT', seconds: number): Promise<void> {
    // The setting is in seconds, the text in minutes: 5400 becomes 90. Nothing is rounded here.
    const minutes = seconds / 60;
    await this.catchAttention(templateI18n, { minutes });
    await this.popups.create({
      isAlert: true,
      titleI18n: 'WARNING',
      templateI18nParam: [templateI18n, { minutes }],
      ignoreNewOnSamePriority: true,
    });
  }

  private async recommend(message: KeyOrText): Promise<void> {
    await this.catchAttention(message);
    this.toasts.showLongToast(message, { style: this.toasts.STYLE.ENERGIZED });
  }

  private async catchAttention(message: KeyOrText, textParams?: TranslationParams): Promise<void> {
    // Not awaited: a notification that fails is only logged, and the sound and the message in the
    // app still follow.
    this.notifications
      .show('TIME_CONSTRAINTS', message, this.notifications.CHANNEL.SPEEDOMETER, { textParams })
      .catch((error: unknown) => void this.log.warn('No notice of the pace', error));
    void this.audio.play(this.audio.SOUNDS.NOTIFICATION);
    // Holds back the popup or toast until the screen is active, since a toast would otherwise be
    // over before it was seen.
    await this.screen.waitForActivation();
    await this.time.delay(ATTENTION_MS);
  }
}
