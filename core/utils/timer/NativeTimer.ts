import { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { NativeTimerService } from 'core/utils/timer/NativeTimerService';
import { TimerSnapshot } from 'core/utils/timer/TimerSnapshot';

/** The handle of a named timeout. */
export class NativeTimer extends Model {
  timestamp!: string;
  id!: string;
  /** The remaining seconds as of the last tick. */
  details!: TimerSnapshot;

  constructor(parameters?: Pick<NativeTimer, 'id' | 'details'>, serialized?: boolean) {
    super(SerializerMapping.NativeTimer);
    this.construct(parameters, serialized);
  }

  cancel(): Promise<void> {
    return service(NativeTimerService).cancel(this.id);
  }
}
