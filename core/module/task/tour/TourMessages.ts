import { Injectable, inject } from '@angular/core';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import type { TourCase } from 'core/module/task/tour/TourCase';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import * as _ from 'core/utils/_';
import { Log } from 'core/utils/log/Log';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { PopupService } from 'core/utils/popup/PopupService';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { ToastService } from 'core/utils/toast/ToastService';
import { escapeHtml, type KeyOrText, translate } from 'core/utils/translation/translate';

const REFUSED_MS = 1000;
const LONGEST_NAME = 70;

/** What a walk tells the guard about his scans. */
@Injectable({ providedIn: 'root' })
export class TourMessages {
  private readonly log = inject(Log);
  private readonly notifications = inject(NotificationService);
  private readonly popups = inject(PopupService);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);

  /** To be called when the visit is safe. `isLooking` tells whether the app was in front when it was made. */
  visited(tourCase: TourCase, tourPointCase: TourPointCase, isLooking: boolean): void {
    if (tourPointCase.scanReplacementImage) this.photoSaved();
    if (tourPointCase.tourPoint?.checkpoint instanceof Tag) this.scanned(tourCase, tourPointCase);
    else this.notice(tourCase, tourPointCase, !isLooking);
  }

  scannedBefore({ tourPoint }: TourPointCase): void {
    void this.popups.create({
      isAlert: true,
      titleI18n: 'TOUR_CHECKPOINT_ALREADY_SCANNED',
      subTitle: tourPoint?.name,
    });
  }

  /** Names the points that come first. */
  wrongOrder({ tourPointCases = [] }: TourCase, { tourPoint }: TourPointCase, onlyAsked?: boolean): void {
    const open = tourPointCases.filter(({ canBeVisited, visited }) => canBeVisited && !visited);
    const names = open.map((one) => escapeHtml(_.trimString(one.tourPoint?.name ?? '', LONGEST_NAME)));
    const checkpointList = names.map((name) => `<br>• ${name}`).join('');
    void this.popups.create({
      isAlert: true,
      titleI18n: onlyAsked ? 'CHECKPOINT_LOCKED' : 'SCANNED_CHECKPOINT_WRONG_ORDER',
      subTitle: tourPoint?.name,
      templateI18nParam: ['VISITABLE_CHECKPOINTS', { checkpointList }],
    });
  }

  tooEarly(): void {
    this.vibration.vibrate(REFUSED_MS);
    void this.popups.create({
      isAlert: true,
      titleI18n: 'TOUR_COMPLETION_NOT_POSSIBLE',
      templateI18n: 'TOUR_MIN_TIME_NOT_REACHED',
      ignoreNewOnSamePriority: true,
    });
  }

  siteChanged(tourCase: TourCase): void {
    this.toasts.showShortToast('ZONE_CHANGED', { position: this.placeOf(tourCase) });
  }

  /** Once for each walk; false when it is not complete, or the guard was told already. */
  claimCompletion(tourCase: TourCase): boolean {
    if (!tourCase.isCompleted() || tourCase.userWasWarnedAbout) return false;
    return (tourCase.userWasWarnedAbout = true);
  }

  completed(): void {
    void this.popups.create({ isAlert: true, titleI18n: 'TOUR_COMPLETED' });
  }

  /** The guard goes on with something else meanwhile, and hears of it once it is safe, or that it is not. */
  async left(request: Promise<RequestTicket>, text: KeyOrText): Promise<void> {
    try {
      this.toasts.confirm(await request, text);
    } catch (error) {
      this.log.error('The server does not hear that a walk was left', error);
      this.toasts.showLongToast('UNEXPECTED_ERROR');
    }
  }

  private scanned(tourCase: TourCase, { tourPoint }: TourPointCase): void {
    const position = this.placeOf(tourCase);
    const { visitedTourPointCasesLength: doneCount, tourPointCases } = tourCase;
    this.toasts.showLongToast('CHECKPOINT_SCANNED_DETAILED', { i18nParam: { name: tourPoint?.name }, position });
    const i18nParam = { doneCount, size: tourPointCases?.length };
    this.toasts.showShortToast('CHECKPOINTS_REMAINING', { i18nParam, position });
  }

  /** For a phone in the pocket; a tag is scanned by hand. */
  private notice(
    { visitedTourPointCasesLength: done, tourPointCases }: TourCase,
    { tourPoint }: TourPointCase,
    alwaysShow: boolean,
  ): void {
    const { checkpoint, name } = tourPoint ?? {};
    const key = checkpoint instanceof Beacon ? 'BEACON_SCANNED_SHORT' : 'GEO_FENCE_SCANNED';
    const title = `${done}/${tourPointCases?.length} - ${translate(key)}`;
    this.notifications
      .show(title, `"${name}"`, this.notifications.CHANNEL.GEO_FENCE, { alwaysShow })
      .catch((error: unknown) => void this.log.warn('No notice of a visit', error));
  }

  private photoSaved(): void {
    this.toasts.showLongToast('SCAN_REPLACEMENT_SAVED');
    this.vibration.vibrate();
  }

  /** The end of a walk is told in the middle of the screen. */
  private placeOf(tourCase: TourCase) {
    return tourCase.isCompleted() ? this.toasts.POSITION.BOTTOM : this.toasts.POSITION.CENTER;
  }
}
