import { Injectable } from '@angular/core';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import * as _ from 'core/utils/_';

/** The entries that the features have put into the bar, in the order of adding. */
@Injectable({ providedIn: 'root' })
export class HeaderService {
  entries: HeaderEntry[] = [];

  add(entry?: HeaderEntry | null): void {
    if (entry && !this.exists(entry)) this.entries.push(entry);
  }

  remove(entry?: HeaderEntry | null): void {
    if (entry) this.entries = _.removeInstance(this.entries, entry);
  }

  exists(entry?: HeaderEntry | null): boolean {
    return _.containsModel(this.entries, entry);
  }
}
