import { Injectable } from '@angular/core';
import type { JobCase } from 'core/module/task/job/JobCase';
import { currentZone } from 'core/module/zone/currentZone';
import type { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/** The form that is being filled in. It lies in its site, so that it is found again after the app was killed. */
@Injectable({ providedIn: 'root' })
export class JobCaseSessionStorage {
  get(): JobCase | undefined {
    return currentZone()?._cases['jobcase'] as JobCase | undefined;
  }

  async set(jobCase: JobCase | undefined): Promise<void> {
    const zone = currentZone();
    if (!zone) return;
    zone._cases['jobcase'] = jobCase;
    await service(CURRENT_ZONE).update('_cases');
  }

  /** Persists a changed record of it, or the case itself. */
  async update(changed: Model | undefined = this.get()): Promise<void> {
    if (changed) await service(CURRENT_ZONE).update(changed);
  }

  unset(): Promise<void> {
    return this.set(undefined);
  }
}
