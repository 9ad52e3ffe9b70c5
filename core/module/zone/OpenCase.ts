import { currentZone } from 'core/module/zone/currentZone';
import type { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/** What is being done at the current site. It lies in the site, so that it is found again after the app was killed. */
export class OpenCase<T extends Model> {
  constructor(private readonly kind: 'incident' | 'jobcase' | 'tourcase') {}

  get(): T | undefined {
    return currentZone()?._cases[this.kind] as T | undefined;
  }

  async set(opened: T | undefined): Promise<void> {
    const zone = currentZone();
    if (!zone) return;
    zone._cases[this.kind] = opened;
    await service(CURRENT_ZONE).update('_cases');
  }

  /** Persists a changed record of it, or all of it. */
  async update(changed: Model | undefined = this.get()): Promise<void> {
    if (changed) await service(CURRENT_ZONE).update(changed);
  }

  unset(): Promise<void> {
    return this.set(undefined);
  }
}
