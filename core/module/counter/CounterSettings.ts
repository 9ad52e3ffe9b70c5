import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

export class CounterSettings extends Model {
  sound = false;
  vibration = true;
  /** The screen stays on while visitors are counted. */
  keepAlive = false;
  threshold = 100;
  thresholdWarning = false;

  constructor(parameters?: Partial<CounterSettings>, serialized?: boolean) {
    super(SerializerMapping.CounterSettings);
    this.construct(parameters, serialized);
  }
}
