import { Injectable } from '@angular/core';
import { CounterSettings } from 'core/module/counter/CounterSettings';
import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';

/** How many people are present, and have come and gone. */
export interface Count {
  /** May be below zero: people leave who came before the guard. */
  count: number;
  upCount: number;
  downCount: number;
}

/** Stays on the phone, also when the user logs out. */
@Injectable({ providedIn: 'root' })
export class CounterUserStorage extends LocalStorageUser<Partial<Count> & { settings?: CounterSettings }> {
  constructor() {
    super('counter');
  }

  getCount(): Count {
    const { count = 0, upCount = 0, downCount = 0 } = this.get() ?? {};
    return { count, upCount, downCount };
  }

  /** All three in one, so that they fit together whatever happens. */
  setCount(count: Count): void {
    const stored = this.get();
    this.set({ ...stored, ...count });
  }

  /** Nothing before the user has chosen any. */
  getSettings(): CounterSettings | undefined {
    const stored = this.get()?.settings;
    return stored && new CounterSettings(stored);
  }

  setSettings(settings: CounterSettings): void {
    this.set(settings, 'settings');
  }
}
