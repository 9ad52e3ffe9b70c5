import type { Assignment } from 'core/module/cases/Case';
import type { ChangeRecord } from 'core/module/changes/HistoryMapper';
import type { CommentRecord } from 'core/module/comments/CommentsMapper';
import type { AttachmentRecord } from 'core/module/file/FileRecord';
import type { IncidentRecord } from 'core/module/incident/IncidentRecord';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { Person } from 'core/module/user/Person';
import type { EntityReply } from 'core/utils/http/ResultResolverService';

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

/** What belongs to a case, as the server sends it. A job only has comments and files. */
export interface CasePartRecords {
  comments: CommentRecord[];
  files: AttachmentRecord[];
  changes: ChangeRecord[];
  incidents: EntityReply<Omit<IncidentRecord, 'entities'>>;
}

export type CasePart = keyof CasePartRecords;
