import type { AbsenceRequest } from 'core/module/absences/AbsenceRecord';
import type { AbsenceType } from 'core/module/absences/AbsenceType';
import type { Change } from 'core/module/changes/Change';
import type { Comment } from 'core/module/comments/Comment';
import type { File } from 'core/module/file/File';
import type { StatusValue } from 'core/module/status/Status';
import * as _ from 'core/utils/_';
import type { Image } from 'core/utils/camera/Image';
import { dayjs } from 'core/utils/helpers/dayjs';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** The beginning or the end. Date and time are what the user picks, on the wall of the place where he is. */
export interface AbsenceTime {
  /** "2024-05-06" */
  date?: string;
  /** "22:00" */
  time?: string;
  /** The same instant in UTC, "2024-05-06T20:00:00": follows from the other two. */
  iso?: string;
}

interface NamedPerson {
  id?: number;
  name?: string;
}

/** Somebody wants to stay away from work: a vacation, an illness and the like. */
export class Absence extends Model {
  /** Of the server: there once it has the request. */
  id?: number;
  type?: AbsenceType;
  start: AbsenceTime = { date: undefined, time: undefined, iso: undefined };
  end: AbsenceTime = { date: undefined, time: undefined, iso: undefined };
  /** Photos that go to the server with a new request. */
  attachments?: Image[];
  /** What was asked for without an answer, each with the ids of the absences that were listed before. */
  unanswered?: { request: AbsenceRequest; listed: number[] }[];
  notes?: string;
  /** Only the dates count. */
  wholeDay?: boolean;
  status?: StatusValue;
  submittedAt?: string;
  /** What it costs, as the server counts it. */
  duration: { hours?: number; days?: number } = { hours: undefined, days: undefined };
  creator: NamedPerson = { id: undefined, name: undefined };
  /** Who has approved or rejected it. */
  closed?: { at: string; by: NamedPerson };
  /** These are loaded when somebody wants to see them. */
  comments?: Comment[];
  files?: File[];
  changes?: Change[];

  constructor(parameters?: Partial<Absence>, serialized?: boolean) {
    super(SerializerMapping.Absence);
    this.construct(parameters, serialized);
  }

  /** To be called when a date or a time was picked. */
  updateISO(): void {
    for (const moment of [this.start, this.end]) {
      const { date, time } = moment;
      if (date && time) moment.iso = _.dateISOString(dayjs(`${date}T${time}`));
    }
  }

  protected override setup(): void {
    this.updateISO();
  }
}
