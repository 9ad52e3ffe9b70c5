import { Injectable, inject } from '@angular/core';
import { MarkForReplacementModal } from 'core/module/scannable/checkpoint/ui/MarkForReplacementModal';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import { TourService } from 'core/module/task/tour/TourService';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { PictureService } from 'core/utils/camera/PictureService';
import { tellCameraFailure } from 'core/utils/camera/tellCameraFailure';
import { PopupService } from 'core/utils/popup/PopupService';

/** A photo in place of a scan, where a tag was torn off or a beacon is silent. */
@Injectable({ providedIn: 'root' })
export class TourPhotos {
  private readonly modal = inject(MarkForReplacementModal);
  private readonly pictures = inject(PictureService);
  private readonly popups = inject(PopupService);
  private readonly run = inject(TourService);
  private readonly tourPoints = inject(TourPointDAO);
  private readonly zones = inject(ZoneDAO);

  /** Rejects when the guard marks nothing. */
  async markForReplacement(tourPointCase: TourPointCase): Promise<void> {
    const tourPoint = tourPointCase.tourPoint!;
    const remarks = await this.modal.show(tourPoint);
    await this.tourPoints.markForReplacement(tourPoint, remarks);
    await this.take(tourPointCase);
  }

  async take(tourPointCase: TourPointCase): Promise<void> {
    const isConfirmed = await this.popups.confirm({
      titleI18n: 'SCAN_REPLACEMENT',
      templateI18n: 'ASK_FOR_SCAN_REPLACEMENT',
      okTextI18n: 'CAMERA_TAKE_PHOTO',
      cancelTextI18n: 'ABORT_FORM',
    });
    if (!isConfirmed) return;
    const path = await this.pictures.take(tourPointCase.tourPoint!.id).catch(tellCameraFailure);
    if (path) await this.confirm(tourPointCase, path);
  }

  async show({ scanReplacementImage }: TourPointCase): Promise<void> {
    if (scanReplacementImage) await this.pictures.preview(scanReplacementImage, { title: 'SCAN_REPLACEMENT' });
  }

  /** Offers a picture that was taken while the phone ended the app. */
  async resume(tourPointCases: readonly TourPointCase[]): Promise<void> {
    const picture = await this.pictures.getCachedImage((tag) =>
      tourPointCases.find(
        ({ tourPoint, visited }) => !visited && tourPoint?.checkpoint?.markedForReplacement && tourPoint.id === tag,
      ),
    );
    if (picture) await this.confirm(picture.owner, picture.path);
  }

  private async confirm(tourPointCase: TourPointCase, path: string): Promise<void> {
    const preview = { title: 'SCAN_REPLACEMENT', showApplyControls: true };
    const outcome = await this.pictures.preview(path, preview);
    const checkpoint = tourPointCase.tourPoint?.checkpoint;
    if (!outcome?.accepted || !checkpoint) return;
    // Where the tour passes twice, the photo belongs to the visit that comes now.
    const next = this.run.oTourCase?.getNextTourPointCaseByCheckpointId(checkpoint.id) ?? tourPointCase;
    next.scanReplacementImage = path;
    this.run.handleScan(checkpoint);
    // It is too early for the point: the photo waits for the next scan.
    if (!next.visited) void this.zones.update(next);
  }
}
