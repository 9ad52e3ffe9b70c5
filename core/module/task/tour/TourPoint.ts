import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Tour } from 'core/module/task/tour/Tour';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One stop of a tour. */
export class TourPoint extends Model {
  id?: number;
  /** Its scan proves the visit. */
  checkpoint?: CheckPoint;
  name?: string;
  description?: string;
  tour?: Tour;
  /** How to get there and on from there, as plain text with line breaks. */
  directions: { next?: string; previous?: string } = {};
  /** It may be visited out of order. */
  flexibleOrder = true;

  constructor(parameters?: Partial<TourPoint>, serialized?: boolean) {
    super(SerializerMapping.TourPoint);
    this.construct(parameters, serialized);
  }
}
