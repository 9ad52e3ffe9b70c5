import { Component, ElementRef, Input, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  briefcaseOutline,
  cameraOutline,
  ellipsisVertical,
  informationCircleOutline,
  lockClosedOutline,
  navigateCircleOutline,
  stopwatchOutline,
} from 'ionicons/icons';
import { debugObject } from 'core/module/debug/debugObject';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconSignalStrength } from 'core/module/scannable/checkpoint/beacon/ui/BeaconSignalStrength';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { CheckPointPopover } from 'core/module/scannable/checkpoint/ui/CheckPointPopover';
import { kindIcon } from 'core/module/scannable/checkpoint/ui/kindIcon';
import { JobLine } from 'core/module/task/job/ui/JobLine';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourService } from 'core/module/task/tour/TourService';
import { TourPhotos } from 'core/module/task/tour/ui/view/TourPhotos';
import { hasDescription, hasDirections, hasInfo, jobsAt } from 'core/module/task/tour/ui/view/tourPointInfo';
import { AudioService } from 'core/utils/audio/AudioService';
import { isoFilter } from 'core/utils/filters/IsoFilterPipe';
import { LineBreakToHtmlPipe } from 'core/utils/filters/LineBreakToHtmlPipe';
import { userNameInformal } from 'core/utils/filters/UserNameInformalPipe';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { PopoverService } from 'core/utils/popover/PopoverService';
import { escapeHtml, translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({
  briefcaseOutline,
  cameraOutline,
  ellipsisVertical,
  informationCircleOutline,
  lockClosedOutline,
  navigateCircleOutline,
  stopwatchOutline,
});

/** A point of the walk, with all that helps to find it and to get it done. */
@Component({
  selector: 'tour-point-entry',
  imports: [BeaconSignalStrength, IonButton, IonIcon, JobLine, LineBreakToHtmlPipe, TextTruncate, TranslatePipe],
  templateUrl: './TourPointEntry.html',
  styleUrl: './TourPointEntry.scss',
})
export class TourPointEntry {
  @Input({ required: true }) tourPointCase!: TourPointCase;
  isOpen = false;
  readonly hasDescription = hasDescription;
  readonly hasDirections = hasDirections;
  readonly hasInfo = hasInfo;
  readonly jobsAt = jobsAt;
  readonly photos = inject(TourPhotos);
  readonly run = inject(TourService);
  private readonly audio = inject(AudioService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly popovers = inject(PopoverService);
  private readonly vibration = inject(VibrationService);

  get checkpoint(): CheckPoint | undefined {
    return this.tourPointCase.tourPoint?.checkpoint;
  }

  get beacon(): Beacon | undefined {
    return this.checkpoint instanceof Beacon ? this.checkpoint : undefined;
  }

  get geoFence(): CircularGeoFence | undefined {
    return this.checkpoint instanceof CircularGeoFence ? this.checkpoint : undefined;
  }

  get kindIcon(): string {
    return kindIcon(this.checkpoint);
  }

  get isTimeTracked(): boolean {
    const { workTimeTrack, zoneTimeTrack } = this.checkpoint ?? {};
    return [workTimeTrack, zoneTimeTrack].some((clock) => !!clock?.start || !!clock?.stop);
  }

  /** Only for who was told by the server: the guard knows what he has marked himself. */
  get markedBy(): string | undefined {
    const { user, created } = this.checkpoint?.markedForReplacement ?? {};
    if (!user) return undefined;
    const params = { user: escapeHtml(userNameInformal(user, true)), created: isoFilter(created) };
    return translate('MARKED_FOR_REPLACEMENT_BY_USER', params);
  }

  get isDeveloping(): boolean {
    return !!debugObject()?.scanTag && !!this.checkpoint?.classifier;
  }

  toggle(): void {
    if (hasInfo(this.tourPointCase)) this.isOpen = !this.isOpen;
  }

  scrollHere(): void {
    this.element.scrollIntoView({ behavior: 'smooth', block: 'center' });
  }

  /** A developer has no tags at hand. */
  debugScan(): void {
    void this.audio.play(this.audio.SOUNDS.BEEP);
    debugObject()?.scanTag?.(this.checkpoint!.classifier);
  }

  openOptions(event: Event): void {
    this.vibration.vibrate();
    const { tourPointCase } = this;
    const onMark = () => void this.photos.markForReplacement(tourPointCase).catch(() => undefined); // he has changed his mind
    this.popovers.open(event, { component: CheckPointPopover, fields: { onMark } });
  }
}
