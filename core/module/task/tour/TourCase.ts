import type { Place } from 'core/module/scannable/CheckPoint';
import type { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One walk of a tour. */
export class TourCase extends Model {
  /** The server's. */
  id?: number;
  /** When it was started. */
  timestamp!: string;
  /** The tour. */
  task?: { id: number; name?: string };
  /** The site. */
  parent?: Place;
  breaks?: TimeBreak[];

  constructor(parameters?: Partial<TourCase>, serialized?: boolean) {
    super(SerializerMapping.TourCase);
    this.construct(parameters, serialized);
  }
}
