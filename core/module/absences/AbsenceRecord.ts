import type { AbsenceCategory } from 'core/module/absences/AbsenceType';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { Person } from 'core/module/user/Person';

export interface AbsenceTypeRecord {
  id: number;
  name: string;
  paid?: boolean;
  active?: boolean;
  requiresApproval?: boolean;
  /** "#99FF66" */
  color?: string;
  category?: { name: keyof typeof AbsenceCategory };
}

/** An absence as the server sends it. */
export interface AbsenceRecord {
  id: number;
  notes?: string;
  /** Of whole days the date on the wall, with a time that means nothing; else in UTC. */
  start: string;
  end: string;
  whole_day: boolean;
  durationDays?: number;
  durationHours?: number;
  status?: RawStatus;
  actual_created?: string;
  approved_at?: string | null;
  rejected_at?: string | null;
  absenceType?: AbsenceTypeRecord;
  /** The records that it refers to, in the place of their ids. */
  entities?: {
    absenceType?: AbsenceTypeRecord | null;
    creator?: Person | null;
    approver?: Person | null;
    rejecter?: Person | null;
  };
}

/** What is asked for. */
export interface AbsenceRequest {
  absenceTypeId?: number;
  start?: string;
  end?: string;
  wholeDay: boolean;
  notes?: string;
}

export interface Holiday {
  name: string;
  date: string;
  isHalfDay: boolean;
}

/** What an absence would cost. */
export interface AbsenceSimulation {
  durationDays: number;
  holidays: Holiday[];
}
