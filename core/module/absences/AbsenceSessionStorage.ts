import { Injectable } from '@angular/core';
import type { Absence } from 'core/module/absences/Absence';
import type { VacationContingent } from 'core/module/absences/VacationContingent';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** Both come with the first fetch. */
export interface Absences {
  entries?: Absence[];
  summary?: VacationContingent;
}

@Injectable({ providedIn: 'root' })
export class AbsenceSessionStorage extends SessionManager<Absences> {
  constructor() {
    super('absence');
  }

  /** The same record while the session lasts: whoever shows it sees what is new. */
  getAbsences(): Absences {
    const held = this.get();
    if (held) return held;
    const record: Absences = {};
    void this.set(record);
    return record;
  }

  async setAbsences(entries: Absence[], summary: VacationContingent): Promise<Absences> {
    const record = Object.assign(this.getAbsences(), { entries, summary });
    await this.set(record);
    return record;
  }
}
