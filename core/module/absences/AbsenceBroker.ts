/*
 * Puts the absence requests to the server, one method for each route, and keeps no state of its
 * own. Placeholders in a route such as `{absenceId}` get their values from `ids`, and a canceller
 * is handed on with the request. Both posts are unwrapped here with `resultOf`, while the list
 * goes back as a whole reply that `AbsenceDAO` resolves and maps.
 */
import { Injectable } from '@angular/core';
import type {
  AbsenceRecord,
  AbsenceRequest,
  AbsenceSimulation,
  AbsenceTypeRecord,
} from 'core/module/absences/AbsenceRecord';
import { dayjs } from 'core/utils/helpers/dayjs';
import { Broker } from 'core/utils/http/Broker';
import type { EntityReply } from 'core/utils/http/ResultResolverService';
import { resultOf } from 'core/utils/http/resultOf';

type Canceller = PromiseLike<unknown>;

@Injectable({ providedIn: 'root' })
export class AbsenceBroker extends Broker {
  /** Those that were asked for since the beginning of last year. */
  fetchAbsences(canceller?: Canceller): Promise<EntityReply<AbsenceRecord>> {
    // In 2027 this runs from 1 January 2026 to 1 January 2029, midnight on the phone's clock, in
    // seconds.
    const year = dayjs().startOf('year');
    const ids = { start: year.subtract(1, 'year').unix(), end: year.add(2, 'years').unix() };
    return this.httpGet('myabsences?page=1&results=100&query=created%7C=%7C{start},{end}', { ids, canceller });
  }

  getAbsenceTypes(canceller?: Canceller): Promise<AbsenceTypeRecord[]> {
    return this.httpGet('absencetypes', { canceller });
  }

  /** Days of leave, spent and left. */
  getSummary(canceller?: Canceller): Promise<{ VACATION?: number; VACATION_DAYS_LEFT?: number }> {
    // Either number may be missing: `AbsenceDAO.getSummary` counts a missing VACATION as 0, and
    // gives no days at all without VACATION_DAYS_LEFT.
    return this.httpGet('myabsences/summary', { canceller });
  }

  async simulate(data: AbsenceRequest, isAutomated: boolean, canceller?: Canceller): Promise<AbsenceSimulation> {
    return resultOf(await this.httpPost<AbsenceSimulation>('absences/simulate', { data, isAutomated, canceller }));
  }

  /** Gives the id of the new absence. */
  async submit(data: AbsenceRequest, canceller?: Canceller): Promise<number> {
    return resultOf(await this.httpPost<{ createId: number }>('myabsences', { data, canceller })).createId;
  }

  async edit(absenceId: number | undefined, data: AbsenceRequest, canceller?: Canceller): Promise<void> {
    await this.httpPut('myabsence/{absenceId}', { ids: { absenceId }, data, canceller });
  }

  async delete(absenceId: number | undefined, canceller?: Canceller): Promise<void> {
    await this.httpDelete('myabsence/{absenceId}', { ids: { absenceId }, canceller });
  }
}
