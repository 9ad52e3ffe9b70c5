import { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { isDefined } from 'core/utils/helpers/lists';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Steps of 5 dB around the threshold. From step 4 on the beacon counts as scanned. */
const STEP_DB = 5;
const NEAREST = 5;

/** A Bluetooth transmitter at a place. Signal strengths are in dBm. */
export class Beacon extends CheckPoint {
  /** When it was last heard, in ms since 1970; an ISO text for a beacon that only the server has told of. */
  timestamp?: number | string;
  /** An iPhone does not tell it. */
  mac?: string;
  serial?: string;
  deviceName?: string;
  /** The server knows it with its address: only then it can be scanned. */
  registered?: boolean;
  rssi?: number;
  rssiAvg?: number;
  /** How many readings the average is made of. */
  rssiAvgLength?: number;
  rssiHistory?: { timestamp: number; rssi: number }[];
  /** Heard more strongly, it counts as scanned. Without one any reception does. */
  rssiThreshold?: number | null;
  discoveryTimestamp?: number;
  /** From 0, far away, to 5. */
  relativeStrength?: number | null;
  /** In percent. */
  batteryLevel?: number;
  lostTimestamp?: number;

  constructor(parameters?: Partial<Beacon>, serialized?: boolean) {
    super(SerializerMapping.Beacon);
    this.construct(parameters, serialized);
  }

  /** Compares the signal with the threshold. */
  updateRelativeStrength(): void {
    const { rssiAvg, rssiThreshold } = this;
    if (!isDefined(rssiAvg) || !isDefined(rssiThreshold)) {
      this.relativeStrength = null;
      return;
    }
    const missing = rssiThreshold - rssiAvg;
    // At the very threshold the signal is still too weak.
    const step = missing < -STEP_DB ? NEAREST : missing < 0 ? NEAREST - 1 : NEAREST - 2 - Math.floor(missing / STEP_DB);
    this.relativeStrength = Math.max(0, step);
  }
}
