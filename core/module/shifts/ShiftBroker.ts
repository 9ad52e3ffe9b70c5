import { Injectable } from '@angular/core';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { User } from 'core/module/user/User';
import { Broker } from 'core/utils/http/Broker';
import type { EntityReply } from 'core/utils/http/ResultResolverService';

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
export class ShiftBroker extends Broker {
  fetchMyShiftCases(canceller?: Canceller): Promise<EntityReply<ShiftCaseRecord>> {
    return this.httpGet('myshifts?page=1&results=50&withAmount=false', { canceller });
  }

  fetchTours(shiftId: number | undefined, canceller?: Canceller): Promise<ShiftTaskRecord[]> {
    return this.httpGet('shift/{shiftId}/tours', { ids: { shiftId }, canceller });
  }

  fetchJobs(shiftId: number | undefined, canceller?: Canceller): Promise<ShiftTaskRecord[]> {
    return this.httpGet('shift/{shiftId}/jobs', { ids: { shiftId }, canceller });
  }
}
