import { Injectable } from '@angular/core';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** Whether this phone hangs on a wall and serves everyone as a time clock, whoever has logged in on it. */
@Injectable({ providedIn: 'root' })
export class TimeClockStorage extends LocalStorageApp<boolean> {
  constructor() {
    super('timeclock');
  }

  isEnabled(): boolean {
    return this.get() === true;
  }

  enable(): void {
    this.set(true);
  }

  disable(): void {
    this.set(false);
  }
}
