import type { Assignment } from 'core/module/cases/Case';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { Person } from 'core/module/user/Person';

interface WorkRecord {
  id: number;
  title?: string;
  description?: string;
  created?: string;
  lastChange?: string;
  status?: RawStatus;
  creator?: Person;
  editor?: Person;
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
  owner?: Person;
}
