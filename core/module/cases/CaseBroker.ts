import { Injectable } from '@angular/core';
import type { Assignment } from 'core/module/cases/Case';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { User } from 'core/module/user/User';
import { Broker } from 'core/utils/http/Broker';

interface WorkRecord {
  id: number;
  title?: string;
  description?: string;
  created?: string;
  lastChange?: string;
  status?: RawStatus;
  creator?: Partial<User>;
  editor?: Partial<User>;
}

export interface CaseRecord extends WorkRecord {
  caseNumber?: number;
  groups?: Assignment[];
  jobs?: CaseJobRecord[];
}

export interface CaseJobRecord extends WorkRecord {
  /** In the place of `status`, in events. */
  status_id?: number;
  dueDate?: string | null;
  owner?: Partial<User>;
}

@Injectable({ providedIn: 'root' })
export class CaseBroker extends Broker {
  /** Those that the user works on. */
  fetchCases(canceller?: PromiseLike<unknown>): Promise<CaseRecord[] | null> {
    return this.httpGet('cases?own=true', { canceller });
  }
}
