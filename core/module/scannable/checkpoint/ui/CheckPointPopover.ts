/*
 * Offers the one action on a checkpoint and hands the choice back to whoever opened the popover,
 * through the callback `onMark`.
 */
import { Component, Input, inject } from '@angular/core';
import { PopoverService } from 'core/utils/popover/PopoverService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What can be done with a checkpoint. */
@Component({
  selector: 'checkpoint-options',
  imports: [TranslatePipe],
  template: `<button type="button" class="row" (click)="choose()">{{ 'MARK_FOR_REPLACEMENT' | translate }}</button>`,
})
export class CheckPointPopover {
  @Input({ required: true }) onMark!: () => void;
  private readonly popovers = inject(PopoverService);

  choose(): void {
    // Closed first, because `onMark` goes on to open a dialog.
    this.popovers.remove();
    this.onMark();
  }
}
