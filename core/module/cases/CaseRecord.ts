/*
 * Describes cases and jobs as the server sends them, before CaseMapper turns them into models.
 */
import type { Assignment } from 'core/module/cases/Case';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { Person } from 'core/module/user/Person';

interface WorkRecord {
  id: number;
  title?: string;
  description?: string;
  created?: string;
  lastChange?: string | null;
  status?: RawStatus;
  creator?: Person;
  /**
   * Null and missing are the same to the mapper: nobody is the editor.
   */
  editor?: Person | null;
}

export interface CaseRecord extends WorkRecord {
  caseNumber?: number;
  groups?: Assignment[];
  jobs?: CaseJobRecord[] | null;
}

export interface CaseJobRecord extends WorkRecord {
  /** In the place of `status`, in events. */
  status_id?: number | null;
  dueDate?: string | null;
  /**
   * Read when `editor` is null or missing.
   */
  owner?: Person | null;
}
