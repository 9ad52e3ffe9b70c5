import { inject } from '@angular/core';
import type { Job } from 'core/module/task/job/Job';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import { NFCService } from 'core/utils/nfc/NFCService';
import { PopupService } from 'core/utils/popup/PopupService';

/** Whoever stands at a checkpoint does its required jobs before he scans the next one or leaves the list. */
export class RequiredJobs {
  private readonly nfc = inject(NFCService);
  private readonly popups = inject(PopupService);
  /** Only while its list is shown: a reader that stays locked is of no use anywhere. */
  private bucket?: TaskBucket;
  private unlock?: () => void;

  watch(bucket: TaskBucket | undefined): void {
    this.bucket = bucket;
    this.update();
  }

  unwatch(): void {
    this.watch(undefined);
  }

  update(): void {
    this.unlock?.();
    this.unlock = this.missed.length ? this.nfc.refuse('NFC_LOCKED_DUE_TO_MISSED_TASKS') : undefined;
  }

  /** A form that this phone cannot fill in keeps nobody. */
  mayLeave(hasFormsModule: boolean): boolean {
    this.update();
    if (!this.missed.some(({ form }) => !form || hasFormsModule)) return true;
    void this.popups.create({ isAlert: true, titleI18n: 'TASKS_NOT_DONE_WARNING' });
    return false;
  }

  private get missed(): Job[] {
    const jobs = (this.bucket?.available.all ?? []) as Job[];
    return jobs.filter((job) => job.required && !job.isProcessed());
  }
}
