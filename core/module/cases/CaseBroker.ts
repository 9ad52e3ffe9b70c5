import { Injectable, inject } from '@angular/core';
import type { Assignment } from 'core/module/cases/Case';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { User } from 'core/module/user/User';
import { Http } from 'core/utils/http/Http';
import { resultOf } from 'core/utils/http/resultOf';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';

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
export class CaseBroker {
  private readonly http = inject(Http);
  private readonly urls = inject(UrlBuilder);

  /** Those that the user works on. */
  async fetchCases(canceller?: PromiseLike<unknown>): Promise<CaseRecord[] | undefined> {
    return resultOf(await this.http.get<CaseRecord[] | undefined>(this.urls.get('cases?own=true'), { canceller }));
  }
}
