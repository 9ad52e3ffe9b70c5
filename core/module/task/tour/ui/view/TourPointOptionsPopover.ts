import { Component, Input, inject } from '@angular/core';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { PopoverService } from 'core/utils/popover/PopoverService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'tour-point-options',
  imports: [TranslatePipe],
  template: `@if (!tourPointCase.tourPoint?.checkpoint?.markedForReplacement) {
    <button type="button" class="row" (click)="choose()">{{ 'MARK_FOR_REPLACEMENT' | translate }}</button>
  }`,
})
export class TourPointOptionsPopover {
  @Input({ required: true }) tourPointCase!: TourPointCase;
  @Input({ required: true }) onMark!: () => void;
  private readonly popovers = inject(PopoverService);

  choose(): void {
    this.popovers.remove();
    this.onMark();
  }
}
