import { Model } from 'core/utils/model/Model';
import { HardwareTest, TestValue } from 'core/utils/status/HardwareTest';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A question that the hardware watcher asks the phone on the heartbeat. */
export class HardwareActiveTest extends Model implements HardwareTest {
  disabled = false;
  /** Ticks between two runs; the test runs on every `interval` + 2nd pass. */
  interval?: number = undefined;
  /** Counts down to the next run. */
  intervalCopy?: number = undefined;
  /** Run at the next pass, whatever the countdown says. */
  refresh = true;
  once = false;
  /** Run at every pass, while somebody waits for the answer. */
  fastRefreshPace = false;
  test?: () => TestValue | Promise<TestValue> = undefined;
  iosOnly = false;
  androidOnly = false;
  onChange?: HardwareTest['onChange'] = undefined;

  constructor(parameters?: Partial<HardwareActiveTest>, serialized?: boolean) {
    super(SerializerMapping.HardwareActiveTest);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.intervalCopy = this.interval;
  }
}
