import type { AbsenceRecord, AbsenceTypeRecord } from 'core/module/absences/AbsenceRecord';
import type { ShiftCaseRecord } from 'core/module/shifts/ShiftBroker';
import type { Person } from 'core/module/user/Person';

/** A push message about shifts or an absence. Others have none of the three. */
export interface PushNotice {
  data?: {
    /** What has happened: the key of its text. */
    subject?: string;
    /** Who has done it. */
    publisher?: Person;
    absence?: AbsenceRecord & { type?: AbsenceTypeRecord };
    shiftCases?: ShiftCaseRecord[];
    /** Wins over the list. */
    shiftCase?: ShiftCaseRecord;
  };
  /** As the phone shows it while the app sleeps. */
  gcm?: { title: string; body?: string };
}
