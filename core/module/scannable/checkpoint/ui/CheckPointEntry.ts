/*
 * Turns a checkpoint into what its card shows, and starts the marking for replacement. What is
 * shown is worked out from `checkpoint` at each read, so there is no copy that could grow stale.
 * Marking takes three steps: the popover offers it, its choice opens the dialog, and only a
 * confirmed dialog reaches the DAO.
 */
import { Component, Input, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { briefcaseOutline, ellipsisVertical, informationCircleOutline } from 'ionicons/icons';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { CheckPointPopover } from 'core/module/scannable/checkpoint/ui/CheckPointPopover';
import { type Feature, functionsOf } from 'core/module/scannable/checkpoint/ui/functionsOf';
import { kindIcon } from 'core/module/scannable/checkpoint/ui/kindIcon';
import { MarkForReplacementModal } from 'core/module/scannable/checkpoint/ui/MarkForReplacementModal';
import { JobLine } from 'core/module/task/job/ui/JobLine';
import type { Task } from 'core/module/task/Task';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { FoldCard } from 'core/utils/cards/FoldCard';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { PopoverService } from 'core/utils/popover/PopoverService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

// The icons are registered in camel case but asked for as 'briefcase-outline'; ionicons knows them
// by both names.
addIcons({
  briefcaseOutline,
  ellipsisVertical,
  informationCircleOutline,
});

/** A checkpoint as a card that opens when there is more to tell. */
@Component({
  selector: 'checkpoint-entry',
  imports: [FoldCard, IonIcon, JobLine, TextTruncate, TranslatePipe],
  templateUrl: './CheckPointEntry.html',
  styleUrl: './CheckPointEntry.scss',
})
export class CheckPointEntry {
  @Input({ required: true }) checkpoint!: CheckPoint;
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly dialog = inject(MarkForReplacementModal);
  private readonly popovers = inject(PopoverService);
  private readonly vibration = inject(VibrationService);

  get kindIcon(): string {
    return kindIcon(this.checkpoint);
  }

  /**
   * Empty unless the jobs are a TaskBucket, so callers can count and loop without a check.
   */
  get jobs(): readonly Task[] {
    const { jobs } = this.checkpoint;
    return jobs instanceof TaskBucket ? jobs.tasks : [];
  }

  get functions(): Feature[] {
    return functionsOf(this.checkpoint);
  }

  /** Tells with the card closed what is in it. */
  get features(): Feature[] {
    const features: Feature[] = [];
    if (this.jobs.length) features.push({ icon: 'briefcase-outline', text: 'JOBS' });
    if (this.checkpoint.description) features.push({ icon: 'information-circle-outline', text: 'INFORMATION' });
    // Each icon appears once and the first to claim it wins. With jobs and two functions that
    // share an icon, the result is JOBS and the first of the two; a function with the briefcase
    // would be left out as well.
    for (const one of this.functions) if (!features.some(({ icon }) => icon === one.icon)) features.push(one);
    return features;
  }

  markForReplacementPopover(event: Event): void {
    this.vibration.vibrate();
    // Runs only when the user picks the entry, long after this method has returned.
    const onMark = () => void this.markForReplacementDialog();
    this.popovers.open(event, { component: CheckPointPopover, fields: { onMark } });
  }

  async markForReplacementDialog(): Promise<void> {
    let remarks: string | undefined;
    // Only the dialog is inside the try: a failure to store the mark must not pass for a change of
    // mind. Undefined remarks are no refusal either, and the checkpoint is marked without any.
    try {
      remarks = await this.dialog.show(this.checkpoint);
    } catch {
      return; // He has changed his mind.
    }
    await this.checkpoints.markForReplacement(this.checkpoint, remarks);
  }
}
