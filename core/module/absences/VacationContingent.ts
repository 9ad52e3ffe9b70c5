import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** The days of leave that somebody is entitled to. */
export class VacationContingent extends Model {
  id?: number;
  days?: number;
  /** Not spent yet. */
  daysLeft?: number;
  start?: string;
  end?: string;

  constructor(parameters?: Partial<VacationContingent>, serialized?: boolean) {
    super(SerializerMapping.VacationContingent);
    this.construct(parameters, serialized);
  }
}
