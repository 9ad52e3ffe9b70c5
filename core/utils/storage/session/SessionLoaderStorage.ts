import { Injectable } from '@angular/core';
import { isoDate } from 'core/utils/helpers/dates';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

type Moment = 'reload' | 'change' | 'lock' | 'leftover' | 'oldToken';

/** Every write of the session is a change, and each change of this record goes to the disk at once. */
const CHANGE_NOTED_EVERY_MS = 60_000;

/** When the session last changed, was last restored, was locked by an alarm, or ended and left rows or its token behind. */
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

  /** To the minute. While an ended session is still stored, the time is that of its rows. */
  saveSessionChangedTime(): void {
    const isNoted = Math.abs(this.getSessionAge() ?? Infinity) < CHANGE_NOTED_EVERY_MS;
    if (!isNoted && !this.hasLeftover()) this.set(isoDate(), 'change');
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

  /**
   * The stored session is over and still there: its rows must not meet the next user's token. It has a time of change only
   * as long as nobody has kept what its user was writing.
   */
  noteLeftover(changedAt?: number): void {
    const change = changedAt === undefined ? undefined : new Date(changedAt).toISOString();
    this.set({ leftover: isoDate(), change, oldToken: this.get()?.oldToken });
  }

  hasLeftover(): boolean {
    return this.age('leftover') !== undefined;
  }

  /** Its rows are gone. What the next session has noted meanwhile stays. */
  forgetLeftover(): void {
    if (!this.hasLeftover()) return;
    const { reload, lock, oldToken } = this.get()!;
    this.set(reload || lock || oldToken ? { reload, lock, oldToken } : undefined);
  }

  /** The phone may still have the token of an ended session, which must not meet the next user's rows either. */
  noteOldToken(): void {
    this.set(isoDate(), 'oldToken');
  }

  hasOldToken(): boolean {
    return this.age('oldToken') !== undefined;
  }

  forgetOldToken(): void {
    if (this.hasOldToken()) this.unset('oldToken');
  }

  private age(moment: Moment): number | undefined {
    const time = Date.parse(this.get<string>(moment) ?? '');
    return Number.isNaN(time) ? undefined : Date.now() - time;
  }
}
