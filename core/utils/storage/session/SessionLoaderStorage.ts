import { Injectable } from '@angular/core';
import { isoDate } from 'core/utils/helpers/dates';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

type Moment = 'reload' | 'change' | 'lock' | 'leftover';

/** When the session last changed, was last restored, was locked by an alarm, or ended and stayed behind. */
@Injectable({ providedIn: 'root' })
export class SessionLoaderStorage extends LocalStorageApp<Partial<Record<Moment, string>>> {
  constructor() {
    super('session_loader');
  }

  saveReloadTime(): void {
    this.mark('reload');
  }

  /** Ages are in milliseconds; nothing when the moment is not known, negative when the clock was set back. */
  getReloadAge(): number | undefined {
    return this.age('reload');
  }

  saveSessionChangedTime(): void {
    this.mark('change');
  }

  getSessionAge(): number | undefined {
    return this.age('change');
  }

  unsetSessionAge(): void {
    this.forget('change');
  }

  lockSession(): void {
    this.mark('lock');
  }

  unlockSession(): void {
    this.forget('lock');
  }

  getSessionLockAge(): number | undefined {
    return this.age('lock');
  }

  /** The stored session is over and still there: its rows must not meet the next user's token. */
  noteLeftover(): void {
    this.mark('leftover');
  }

  hasLeftover(): boolean {
    return this.age('leftover') !== undefined;
  }

  // A damaged record must not keep the session from being written or restored: it begins anew.

  private mark(moment: Moment): void {
    try {
      this.set(isoDate(), moment);
    } catch {
      this.set({ [moment]: isoDate() });
    }
  }

  private forget(moment: Moment): void {
    try {
      this.unset(moment);
    } catch {
      this.unset();
    }
  }

  private age(moment: Moment): number | undefined {
    try {
      const date = this.get<string>(moment);
      return date ? Date.now() - Date.parse(date) : undefined;
    } catch {
      return undefined;
    }
  }
}
