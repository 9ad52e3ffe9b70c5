import type { Job } from 'core/module/task/job/Job';
import type { Tour } from 'core/module/task/tour/Tour';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What is to be done, whatever the day. */
export class Shift extends Model {
  id?: number;
  name?: string;
  notes?: string;
  requiredWorkers?: number;
  /** Like the tours loaded only for the shifts that come next. */
  jobs?: Job[];
  tours?: Tour[];
  groups?: { id: number; name: string; type: string }[];

  constructor(parameters?: Partial<Shift>, serialized?: boolean) {
    super(SerializerMapping.Shift);
    this.construct(parameters, serialized);
  }
}
