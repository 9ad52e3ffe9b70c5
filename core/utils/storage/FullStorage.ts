import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { copyRecord, isCopied } from 'core/utils/storage/recordCopies';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { LOG } from 'core/utils/tokens/LOG';

const TELL_AGAIN_AFTER_MS = 60_000;

/** What is done when the phone has no room left. */
@Injectable({ providedIn: 'root' })
export class FullStorage {
  private alarmRuns = false;

  constructor() {
    const hooks = inject(HookService);
    const first = { priority: hooks.PRIORITY.HIGH };
    hooks.register(hooks.HOOK.ALARM, () => (this.alarmRuns = true), first);
    hooks.register(hooks.HOOK.ALARM_RESET, () => (this.alarmRuns = false), first);
  }

  /**
   * The local storage is full: everything goes that the app can do without, and the app starts again. Takes the record
   * that was refused. A life may hang on a running alarm: it is worth more than any record.
   */
  makeRoom(refusedKey: string, refusedText: string): void {
    if (this.alarmRuns) return;
    const records = Object.entries(localStorage) as [string, string][];
    const kept = new Map(records.filter(([key]) => isCopied(key)));
    if (isCopied(refusedKey)) kept.set(refusedKey, refusedText);

    localStorage.clear();
    for (const [key, text] of kept) this.writeBack(key, text);
    this.restart();
  }

  /** The databases are full. There only the user can make room, and until then he had better not close the app. */
  tellUser(): void {
    if (service(Time).tempLock('full storage', TELL_AGAIN_AFTER_MS)) return;
    service(ToastService).showLongToast('PHONE_STORAGE_FULL');
  }

  protected restart(): void {
    location.hash = '/';
    location.reload();
  }

  private writeBack(key: string, text: string): void {
    try {
      localStorage.setItem(key, text);
      copyRecord(key, text);
    } catch (error) {
      service(LOG).error(`Record ${key} lost: it does not even fit into an empty storage`, error);
    }
  }
}

/** Start-up step: made at the start, so that it knows of every alarm. */
export function startFullStorage(): void {
  service(FullStorage);
}
