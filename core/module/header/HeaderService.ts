import { Injectable, inject } from '@angular/core';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import * as _ from 'core/utils/_';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { Time } from 'core/utils/time/Time';
import type { TranslationKey } from 'core/utils/translation/LanguageEnglish';

const BUBBLE_MS = 8000;

/** The entries that the features have put into the bar, in the order of adding. */
@Injectable({ providedIn: 'root' })
export class HeaderService {
  entries: HeaderEntry[] = [];
  private readonly screen = inject(ScreenWatcher);
  private readonly time = inject(Time);

  add(entry?: HeaderEntry | null): void {
    if (entry && !this.exists(entry)) this.entries.push(entry);
  }

  remove(entry?: HeaderEntry | null): void {
    if (entry) this.entries = _.removeInstance(this.entries, entry);
  }

  exists(entry?: HeaderEntry | null): boolean {
    return _.containsModel(this.entries, entry);
  }

  /** Shows a bubble below the entry, until the user has had the time to read it. */
  advertise(entry: HeaderEntry, news: TranslationKey): void {
    const end = () => this.time.invokeApply(() => (entry.advertisement = undefined));
    entry.advertisement = news;
    this.screen.waitForActivation(entry.label).then(
      () => this.time.waitForLast(`bubble ${entry.label}`, end, BUBBLE_MS),
      () => undefined, // a newer one waits
    );
  }
}
