import { Injectable, inject } from '@angular/core';
import { Absence, type AbsenceTime } from 'core/module/absences/Absence';
import type { AbsenceRecord, AbsenceTypeRecord } from 'core/module/absences/AbsenceRecord';
import { AbsenceType } from 'core/module/absences/AbsenceType';
import { StatusMapper } from 'core/module/status/StatusMapper';
import * as _ from 'core/utils/_';
import { dayjs } from 'core/utils/helpers/dayjs';

/** The only background of the portal that is too bright for white text. */
const BRIGHT = '#99FF66';
const DARK_TEXT = '#252730';
const WHITE_TEXT = '#FFFFFF';

@Injectable({ providedIn: 'root' })
export class AbsenceMapper {
  private readonly statuses = inject(StatusMapper);

  /** A push message brings an absence without the people who have to do with it. */
  map(record: AbsenceRecord): Absence {
    const { entities = {}, whole_day: wholeDay } = record;
    const type = record.absenceType ?? entities.absenceType;
    const at = record.rejected_at ?? record.approved_at;
    const closer = entities.rejecter ?? entities.approver;
    return new Absence({
      id: record.id,
      notes: record.notes,
      wholeDay,
      type: type ? this.mapType(type) : undefined,
      start: normalizeDate(wholeDay, record.start),
      end: normalizeDate(wholeDay, record.end),
      status: this.statuses.map(record.status),
      submittedAt: record.actual_created,
      duration: { hours: record.durationHours, days: record.durationDays },
      creator: entities.creator ? { id: entities.creator.id, name: _.formatUserName(entities.creator) } : {},
      closed: at && closer ? { at, by: { id: closer.id, name: _.formatUserName(closer) } } : undefined,
    });
  }

  mapType({ category, color: backgroundColor, ...record }: AbsenceTypeRecord): AbsenceType {
    const color = backgroundColor === BRIGHT ? DARK_TEXT : WHITE_TEXT;
    return new AbsenceType({ ...record, category: category?.name, backgroundColor, color });
  }
}

/** How a time of the server reads on the wall. A whole day is the same date wherever the phone is. */
export function normalizeDate(wholeDay: boolean | undefined, text: string | undefined): AbsenceTime {
  if (!text) return {};
  const moment = wholeDay ? dayjs(text) : dayjs.utc(text).local();
  return { date: moment.format('YYYY-MM-DD'), time: moment.format('HH:mm') };
}
