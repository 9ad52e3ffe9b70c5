import { Injectable } from '@angular/core';
import { isoDate } from 'core/utils/helpers/dates';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

type Moment = 'reload' | 'change' | 'lock';

/** When the session last changed, was last restored, and was locked by an alarm. */
@Injectable({ providedIn: 'root' })
export class SessionLoaderStorage extends LocalStorageApp<Partial<Record<Moment, string>>> {
  constructor() {
    super('session_loader');
  }

  saveReloadTime(): void {
    this.set(isoDate(), 'reload');
  }

  /** Ages are in milliseconds; nothing when the moment is not known, negative when the clock was set back. */
  getReloadAge(): number | undefined {
    return this.age('reload');
  }

  saveSessionChangedTime(): void {
    this.set(isoDate(), 'change');
  }

  getSessionAge(): number | undefined {
    return this.age('change');
  }

  unsetSessionAge(): void {
    this.unset('change');
  }

  lockSession(): void {
    this.set(isoDate(), 'lock');
  }

  unlockSession(): void {
    this.unset('lock');
  }

  getSessionLockAge(): number | undefined {
    return this.age('lock');
  }

  private age(moment: Moment): number | undefined {
    const date = this.get<string>(moment);
    return date ? Date.now() - Date.parse(date) : undefined;
  }
}
