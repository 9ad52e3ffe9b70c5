import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { TimerState } from 'core/utils/timer/TimerState';

/** What screens read of a countdown; rewritten every second while the app is in the foreground. */
export class TimerSnapshot extends Model {
  state?: TimerState;
  start: { sec?: number } = {};
  end: { sec?: number } = {};
  /** The time to show: until the start, then until the end. */
  display: { ms?: number } = {};

  constructor(parameters?: Partial<TimerSnapshot>, serialized?: boolean) {
    super(SerializerMapping.TimerSnapshot);
    this.construct(parameters, serialized);
  }
}
