/*
 * Lists the incidents behind a case, with their pictures. The parent passes the incidents in,
 * `picturesOf` selects the pictures to show for each, and a tap on one hands it to
 * `PictureService` for a larger view.
 */
import { Component, Input, inject } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import type { Image } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { DateAndTimePipe } from 'core/utils/filters/DateAndTimePipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { WebviewPathPipe } from 'core/utils/filters/WebviewPathPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

/** What has led to a case. */
@Component({
  selector: 'case-incidents',
  imports: [DateAndTimePipe, EmptyList, LongList, TextTruncate, TranslatePipe, UserNamePipe, WebviewPathPipe],
  templateUrl: './CaseIncidents.html',
  styleUrl: './CaseIncidents.scss',
})
export class CaseIncidents {
  /** Nothing is shown until they are loaded. */
  @Input() incidents?: Incident[];
  private readonly pictures = inject(PictureService);

  /** Those of the server. */
  picturesOf({ attachedPicturePaths }: Incident): Image[] {
    // The paths can mix plain strings with image objects, and only the objects are kept: a list of
    // one string and two images gives the two images.
    return attachedPicturePaths.filter((picture) => typeof picture !== 'string');
  }

  /**
   * An image without `aws` has nothing to open here, so the tap is ignored.
   */
  preview({ aws }: Image): void {
    if (aws) void this.pictures.preview(aws, { title: 'ATTACHED_PHOTO' });
  }
}
