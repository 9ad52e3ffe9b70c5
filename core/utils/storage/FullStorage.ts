import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { LOG } from 'core/utils/tokens/LOG';

/** What nobody else has: scans not yet sent, the time clock's mode, and what the users have counted. */
const IRREPLACEABLE = /^qlm_(scans|timeclock|user_.+_counter)$/;

/** The local storage is full: everything goes that the app can do without, and the app starts again. */
@Injectable({ providedIn: 'root' })
export class FullStorage {
  private alarmRuns = false;

  constructor() {
    const hooks = inject(HookService);
    const first = { priority: hooks.PRIORITY.HIGH };
    hooks.register(hooks.HOOK.ALARM, () => (this.alarmRuns = true), first);
    hooks.register(hooks.HOOK.ALARM_RESET, () => (this.alarmRuns = false), first);
  }

  /** Takes the record that was refused. A life may hang on a running alarm: it is worth more than any record. */
  makeRoom(refusedKey: string, refusedText: string): void {
    if (this.alarmRuns) return;
    const kept = new Map(Object.entries(localStorage).filter(([key]) => IRREPLACEABLE.test(key))) as Map<
      string,
      string
    >;
    if (IRREPLACEABLE.test(refusedKey)) kept.set(refusedKey, refusedText);

    localStorage.clear();
    for (const [key, text] of kept) this.writeBack(key, text);
    this.restart();
  }

  protected restart(): void {
    location.hash = '/';
    location.reload();
  }

  private writeBack(key: string, text: string): void {
    try {
      localStorage.setItem(key, text);
    } catch (error) {
      service(LOG).error(`Record ${key} lost: it does not even fit into an empty storage`, error);
    }
  }
}

/** Start-up step: made at the start, so that it knows of every alarm. */
export function startFullStorage(): void {
  service(FullStorage);
}
