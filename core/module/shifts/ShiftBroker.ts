import { Injectable, inject } from '@angular/core';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { User } from 'core/module/user/User';
import { Http } from 'core/utils/http/Http';
import { resultOf } from 'core/utils/http/resultOf';
import type { EntityReply } from 'core/utils/http/ResultResolverService';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';

export interface ShiftCaseRecord {
  id: number;
  name?: string;
  notes?: string;
  /** In UTC, also without an offset. */
  start: string;
  end: string;
  required_workers?: number;
  assigned?: Partial<User>[];
  applications?: { id: number; status?: RawStatus; user?: Partial<User> }[];
  groups?: { id: number; name: string; type: string }[];
  entities?: { shift?: { id: number; notes?: string } };
}

export interface ShiftTaskRecord {
  id: number;
  name: string;
  groups: { id: number; name: string; customer: { name: string } }[];
}

type Canceller = PromiseLike<unknown>;

@Injectable({ providedIn: 'root' })
export class ShiftBroker {
  private readonly http = inject(Http);
  private readonly urls = inject(UrlBuilder);

  fetchMyShiftCases(canceller?: Canceller): Promise<EntityReply<ShiftCaseRecord>> {
    return this.get(this.urls.get('myshifts?page=1&results=50&withAmount=false'), canceller);
  }

  fetchTours(shiftId: number | undefined, canceller?: Canceller): Promise<ShiftTaskRecord[]> {
    return this.get(this.urls.get('shift/{shiftId}/tours', { shiftId }), canceller);
  }

  fetchJobs(shiftId: number | undefined, canceller?: Canceller): Promise<ShiftTaskRecord[]> {
    return this.get(this.urls.get('shift/{shiftId}/jobs', { shiftId }), canceller);
  }

  private async get<T>(url: string, canceller?: Canceller): Promise<T> {
    return resultOf(await this.http.get<T>(url, { canceller }));
  }
}
