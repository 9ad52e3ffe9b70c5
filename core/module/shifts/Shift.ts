import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A tour or a job that belongs to a shift. */
export interface ShiftTask {
  id: number;
  name: string;
  assignment: { zones: Place[] };
}

/** What is to be done, whatever the day. */
export class Shift extends Model {
  id?: number;
  name?: string;
  notes?: string;
  requiredWorkers?: number;
  /** Like the tours loaded only for the shifts that come next. */
  jobs?: ShiftTask[];
  tours?: ShiftTask[];
  groups?: { id: number; name: string; type: string }[];

  constructor(parameters?: Partial<Shift>, serialized?: boolean) {
    super(SerializerMapping.Shift);
    this.construct(parameters, serialized);
  }
}
