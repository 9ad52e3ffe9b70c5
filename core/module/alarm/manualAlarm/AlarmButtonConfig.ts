import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** How one model of phone reports its SOS key: by a key code, or by broadcasts of its system. */
export class AlarmButtonConfig extends Model {
  code?: number;
  upIntent?: string;
  downIntent?: string;
  sosIntent?: string;
  /** For packages below 8.5.0. */
  wakeUpIntent?: string;

  constructor(parameters?: Partial<AlarmButtonConfig>, serialized?: boolean) {
    super(SerializerMapping.AlarmButtonConfig);
    this.construct(parameters, serialized);
  }
}
