import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** How a task recurs. The app only shows it: the server reckons the windows. */
export class ScheduleRule extends Model {
  /** In minutes: so much earlier the task can be begun, and so much later it is too late. */
  before_time?: number;
  after_time?: number;
  /** Date and time of a rule that applies once. */
  once_date?: string;
  amount?: number;
  /** Name of the time zone. */
  timezone?: string;
  /** Months from 0 for January, weekdays from 0 for Monday. */
  rhythm?: { months?: number[]; weekdays?: number[]; days?: number[]; hours?: number[]; minutes?: number[] };

  constructor(parameters?: Partial<ScheduleRule>, serialized?: boolean) {
    super(SerializerMapping.ScheduleRule);
    this.construct(parameters, serialized);
  }
}
