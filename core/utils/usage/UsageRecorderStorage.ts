import { Injectable } from '@angular/core';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';
import { FeatureName } from 'core/utils/usage/UsedFeature';

/** When each feature was last used, as ISO text. */
export type LastUses = Partial<Record<FeatureName, string>>;

@Injectable({ providedIn: 'root' })
export class UsageRecorderStorage extends LocalStorageApp<LastUses> {
  constructor() {
    super('statistics');
  }
}
