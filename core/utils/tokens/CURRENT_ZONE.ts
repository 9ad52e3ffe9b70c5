import { InjectionToken } from '@angular/core';
import type { Model } from 'core/utils/model/Model';

export interface CurrentZone {
  id?: number;
  /** The parameters of the zone's screens, by screen name. */
  _state?: Record<string, Record<string, unknown> | undefined>;
}

/** The zone the user is in; nothing outside of one. */
export const CURRENT_ZONE = new InjectionToken<{
  getCurrent(): CurrentZone | null | undefined;
  /** Persists what lies at the path inside the zone, or this record of it. Never fails. */
  update(part: string | Model, shallow?: boolean): Promise<unknown>;
}>('current zone');
