/*
 * Keeps one time per feature, a new use replacing the one before. `getStorage` only filters what
 * it reads; expired entries leave the storage when `add` writes the filtered rest back.
 */
import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { LastUses, UsageRecorderStorage } from 'core/utils/usage/UsageRecorderStorage';
import { FeatureName, UsedFeature } from 'core/utils/usage/UsedFeature';

const LONGEST_AGE_MS = 7 * 24 * 60 * 60 * 1000;

/** Notes when features were last used, and forgets after a week. */
@Injectable({ providedIn: 'root' })
export class UsageRecorder {
  readonly FEATURE = UsedFeature;
  private readonly storage = inject(UsageRecorderStorage);

  add(feature: FeatureName): void {
    // Also turns away inherited names such as `toString`, which `in` would accept.
    if (!Object.hasOwn(UsedFeature, feature)) return;
    this.storage.set({ ...this.getStorage(), [feature]: _.isoDate() });
  }

  getStorage(): LastUses {
    const oldest = _.unixDate() - LONGEST_AGE_MS;
    // Text that is no date parses to NaN, fails the comparison and is dropped too.
    return _.pickBy(this.storage.get() ?? {}, (lastUse) => !!lastUse && Date.parse(lastUse) >= oldest);
  }
}
