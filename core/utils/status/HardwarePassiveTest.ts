import { Model } from 'core/utils/model/Model';
import { HardwareTest, TestValue } from 'core/utils/status/HardwareTest';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A listener that reports whenever the phone announces a change. */
export class HardwarePassiveTest extends Model implements HardwareTest {
  /** Started by the hardware watcher, or passed over for good. */
  active = false;
  disabled = false;
  /** Subscribes to the phone's events and hands each new value to `set`. */
  listener?: (set: (value: TestValue) => void) => unknown = undefined;
  iosOnly = false;
  androidOnly = false;
  onChange?: HardwareTest['onChange'] = undefined;

  constructor(parameters?: Partial<HardwarePassiveTest>, serialized?: boolean) {
    super(SerializerMapping.HardwarePassiveTest);
    this.construct(parameters, serialized);
  }
}
